namespace Varnolo.Config;

/// <summary>A table, or a part of one, that can check whether its data is usable. If it isn't, the shipped table is used instead.</summary>
public interface IValidatedConfigData
{
    bool ValidateData();
}
