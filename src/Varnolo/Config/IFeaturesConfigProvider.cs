using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>The switches between newer and older forms of a feature, and the levels that unlock things.</summary>
public interface IFeaturesConfigProvider : IService
{
    /// <summary>False for a feature that nobody knows.</summary>
    bool GetFeatureState(string id);

    /// <summary>2147483647 for a feature that nobody knows.</summary>
    int GetFeatureNumber(string id);
}
