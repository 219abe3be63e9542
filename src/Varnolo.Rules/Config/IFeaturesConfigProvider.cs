using Newtonsoft.Json;

namespace Varnolo.Config;

/// <summary>Feature switches, which choose between newer and older versions of a feature, and the levels that unlock features.</summary>
public interface IFeaturesConfigProvider : IRemoteConfigDataProvider<FeaturesConfigData>
{
    /// <summary>Whether the feature is on. False for an unknown feature.</summary>
    bool GetFeatureState(string id);

    /// <summary>The feature's number, such as the level that unlocks it. 2147483647 for an unknown feature.</summary>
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

    /// <summary>The oldest version of the game that is still allowed to run.</summary>
    [JsonProperty("minimalVersion")] public string? MinimalVersion { get; set; }

    /// <summary>Whether a level unlocks the map. Otherwise, players would get one level after another, without the map and its menus.</summary>
    public bool ValidateData() => FeaturesFlags.Find(static feature => feature.Id == "sagaMapUnlock")?.Number < int.MaxValue;
}
