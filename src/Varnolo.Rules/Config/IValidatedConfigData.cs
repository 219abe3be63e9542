namespace Varnolo.Config;

/// <summary>A table that knows what it needs to be of use. One that lacks it is given up for the shipped one.</summary>
public interface IValidatedConfigData
{
    bool ValidateData();
}
