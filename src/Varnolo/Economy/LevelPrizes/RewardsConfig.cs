using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Economy.LevelPrizes;

public enum RewardType { Unknown = 0, Jewel = 1 }

/// <param name="ID">Under which it is had only once; empty for the level's own.</param>
public sealed record Reward(
    [property: JsonProperty("rewardType")] RewardType RewardType,
    [property: JsonProperty("id")] string? ID = "",
    [property: JsonProperty("amount")] int Amount = 0,
    [property: JsonProperty("unique")] bool Unique = true);

public sealed record LevelData
{
    [JsonProperty("level")] public int Level { get; init; }
    [JsonProperty("rewards")] public List<Reward> Rewards { get; init; } = [];
}

public sealed record LevelRewards
{
    [JsonProperty("levelsData")] public List<LevelData> LevelsData { get; init; } = [];
}

public sealed class RewardsConfigData
{
    [JsonProperty("levelRewards")] public LevelRewards LevelRewards { get; init; } = new();
}

public interface IRewardsConfigProvider : IRemoteConfigDataProvider<RewardsConfigData>
{
    /// <summary>What a level gives on top of its usual gems; most give nothing.</summary>
    IReadOnlyList<Reward> GetLevelReward(int level);
}

public sealed class RewardsConfig : RemoteConfig<RewardsConfig, RewardsConfigData>, IRewardsConfigProvider
{
    private Dictionary<int, LevelData> _levelRewards = [];

    private RewardsConfig() { }

    protected override string DataPath => "Data/Rewards";
    protected override string RemoteConfigPath => "rewards";

    public IReadOnlyList<Reward> GetLevelReward(int level) => _levelRewards.GetValueOrDefault(level)?.Rewards ?? [];

    protected override void OnLoadedData()
    {
        var levels = new Dictionary<int, LevelData>();
        foreach (var level in Data.LevelRewards.LevelsData) levels[level.Level] = level;
        _levelRewards = levels;
    }
}
