/*
 * Answers by id whether a feature is on and which number belongs to it. After RemoteConfig
 * publishes a table, OnLoadedData indexes its list on a worker thread, and both getters read only
 * that index through Find. Until the first load has finished, each id therefore counts as unknown.
 */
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

/// <summary>
/// Json.NET passes the id to the constructor, so the property needs no setter.
/// </summary>
public sealed class FeatureState(string id)
{
    [JsonProperty("id")] public string Id { get; } = id;
    [JsonProperty("enabled")] public bool Enabled { get; set; }
    /// <summary>
    /// An entry without a number gives the same result as an unknown feature.
    /// </summary>
    [JsonProperty("number")] public int Number { get; set; } = int.MaxValue;
}

public sealed class FeaturesConfigData
{
    [JsonProperty("featuresFlags")] public List<FeatureState> FeaturesFlags { get; set; } = [];

    /// <summary>The oldest version that may run.</summary>
    [JsonProperty("minimalVersion")] public string? MinimalVersion { get; set; }
}

public sealed class FeaturesConfig : RemoteConfig<FeaturesConfig, FeaturesConfigData>, IFeaturesConfigProvider
{
    private Dictionary<string, FeatureState> _featureCache = [];

    private FeaturesConfig() { }

    protected override string DataPath => "Data/Features";
    protected override string RemoteConfigPath => "features";

    public bool GetFeatureState(string id) => Find(id)?.Enabled ?? false;

    public int GetFeatureNumber(string id) => Find(id)?.Number ?? int.MaxValue;

    protected override void OnLoadedData()
    {
        // Filled locally and assigned at the end, so that lookups don't meet a half-filled index.
        // If an id is listed as enabled and then as disabled, TryAdd keeps the first entry and
        // GetFeatureState returns true.
        var cache = new Dictionary<string, FeatureState>(Data.FeaturesFlags.Count);
        foreach (var feature in Data.FeaturesFlags)
            if (!cache.TryAdd(feature.Id, feature)) Log.Error($"[FeaturesConfig] '{feature.Id}' is listed twice; the first entry counts");
        _featureCache = cache;
    }

    private FeatureState? Find(string id)
    {
        if (_featureCache.TryGetValue(id, out var feature)) return feature;
        Log.Error($"Feature is not registered: {id}");
        return null;
    }
}
