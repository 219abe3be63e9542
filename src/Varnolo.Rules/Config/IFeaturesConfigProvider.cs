using Newtonsoft.Json;

namespace Varnolo.Config;

/// <summary>The switches between newer and older forms of a feature, and the levels that unlock things.</summary>
public interface IFeaturesConfigProvider : IRemoteConfigDataProvider<FeaturesConfigData>
{
    /// <summary>False for a feature that nobody knows.</summary>
    bool GetFeatureState(string id);

    /// <summary>2147483647 for a feature that nobody knows.</summary>
    int GetFeatureNumber(string id);
}

public sealed class FeatureState(string id)
{
    [JsonProperty("id")] public string Id { get; } = id;
    [JsonProperty("enabled")] public bool Enabled { get; set; }
    [JsonProperty("number")] public int Number { get; set; } = int.MaxValue;
}

public sealed class FeaturesConfigData : IValidatedConfigData
{
    [JsonProperty("featuresFlags")] public List<FeatureState> FeaturesFlags { get; set; } = [];

    /// <summary>The oldest version that may run.</summary>
    [JsonProperty("minimalVersion")] public string? MinimalVersion { get; set; }

    /// <summary>Without any switch the game would go back to the older form of everything, and hide its duels.</summary>
    public bool ValidateData() => FeaturesFlags.Count > 0;
}
