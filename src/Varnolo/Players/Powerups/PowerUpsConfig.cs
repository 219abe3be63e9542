using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Engine;

namespace Varnolo.Players.Powerups;

/// <summary>The price of a powerup and the level that unlocks it. By default, a powerup is never affordable or available.</summary>
public sealed class PowerUpData
{
    [JsonProperty("id")] public string Id { get; set; } = "";

    /// <summary>The level at which the powerup becomes available.</summary>
    [JsonProperty("minLevel")] public int MinLevel { get; set; } = int.MaxValue;

    /// <summary>The price, in stones from the player's store.</summary>
    [JsonProperty("cost")] public int Cost { get; set; } = int.MaxValue;
    [JsonProperty("rankPoints")] public float RankPoints { get; set; } = float.MaxValue;

    /// <summary>The ID of the shards that make up the perk, and how many are needed.</summary>
    [JsonProperty("shardId")] public string ShardId { get; set; } = "";
    [JsonProperty("shardCount")] public int ShardCount { get; set; } = int.MaxValue;

    /// <summary>The maximum number of uses per level, or 0 for no limit. The limit isn't enforced, but chests never contain powerups that have one.</summary>
    [JsonProperty("usesPerLevel")] public int UsesPerLevel { get; set; }

    /// <summary>How many stones the perk moves.</summary>
    [JsonProperty("count")] public int Count { get; set; }
}

public sealed class PowerUpsConfigData
{
    [JsonProperty("powerUps")] public List<PowerUpData> PowerUps { get; set; } = [];
}

public interface IPowerUpsConfigProvider : IRemoteConfigDataProvider<PowerUpsConfigData>
{
    IReadOnlyList<PowerUpData> PowerUps { get; }
    PowerUpData GetPowerUpData(string id);

    /// <summary>Returns the price of each boost in stones, by the names used in matches.</summary>
    /// <param name="overrides">Prices that differ in this match.</param>
    Dictionary<string, int> GetBoostCosts(IReadOnlyDictionary<string, int>? overrides = null);
}

internal sealed class PowerUpsConfig : RemoteConfig<PowerUpsConfig, PowerUpsConfigData>, IPowerUpsConfigProvider
{
    private Dictionary<string, PowerUpData> _dataCache = [];

    private PowerUpsConfig() { }

    public IReadOnlyList<PowerUpData> PowerUps => Data.PowerUps;

    protected override string DataPath => "Data/PowerUps";
    protected override string RemoteConfigPath => "powerUps";

    public PowerUpData GetPowerUpData(string id)
    {
        if (_dataCache.TryGetValue(id, out var data)) return data;
        Log.Error($"PowerUp is not registered: {id}");
        return new() { Id = id };
    }

    public Dictionary<string, int> GetBoostCosts(IReadOnlyDictionary<string, int>? overrides = null)
    {
        var costs = BoostRule.All.ToDictionary(static rule => rule.Type, rule => _dataCache.TryGetValue(rule.PowerupId, out var row) ? row.Cost : rule.Price);
        foreach (var (boost, cost) in overrides ?? new Dictionary<string, int>()) costs[boost] = cost;
        return costs;
    }

    protected override void OnLoadedData()
    {
        var cache = new Dictionary<string, PowerUpData>(Data.PowerUps.Count);
        foreach (var powerUp in Data.PowerUps)
        {
            if (cache.ContainsKey(powerUp.Id)) Log.Error($"[PowerUpsConfig] '{powerUp.Id}' is listed twice; using the last entry");
            cache[powerUp.Id] = powerUp;
        }
        _dataCache = cache;
    }
}
