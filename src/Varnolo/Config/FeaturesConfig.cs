/*
 * Answers queries about features by id from a dictionary that is rebuilt whenever the table loads,
 * and logs an error for an unknown id.
 */
namespace Varnolo.Config;

internal sealed class FeaturesConfig : RemoteConfig<FeaturesConfig, FeaturesConfigData>, IFeaturesConfigProvider
{
    private Dictionary<string, FeatureState> _featureCache = [];

    private FeaturesConfig() { }

    protected override string DataPath => "Data/Features";
    protected override string RemoteConfigPath => "features";

    public bool GetFeatureState(string id) => Find(id)?.Enabled ?? false;

    /// <summary>
    /// An unknown id gives the largest int, not 0, so a check such as "level &gt;= number" fails
    /// for any lower level.
    /// </summary>
    public int GetFeatureNumber(string id) => Find(id)?.Number ?? int.MaxValue;

    protected override void OnLoadedData()
    {
        // Filled completely before it replaces the field, so an exception on the way leaves the
        // previous lookup intact.
        var cache = new Dictionary<string, FeatureState>(Data.FeaturesFlags.Count);
        foreach (var feature in Data.FeaturesFlags)
            if (!cache.TryAdd(feature.Id, feature)) Log.Error($"[FeaturesConfig] '{feature.Id}' is listed twice; using the first entry");
        _featureCache = cache;
    }

    private FeatureState? Find(string id)
    {
        if (_featureCache.TryGetValue(id, out var feature)) return feature;
        Log.Error($"Feature is not registered: {id}");
        return null;
    }
}
