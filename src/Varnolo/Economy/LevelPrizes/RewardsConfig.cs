using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Economy.LevelPrizes;

internal enum RewardType { Unknown = 0, Jewel = 1 }

/// <param name="ID">The id under which the reward can be claimed only once. If empty, an id for the level is used.</param>
internal sealed record Reward(
    [property: JsonProperty("rewardType")] RewardType RewardType,
    [property: JsonProperty("id")] string? ID = "",
    [property: JsonProperty("amount")] int Amount = 0,
    [property: JsonProperty("unique")] bool Unique = true);

internal sealed record LevelData
{
    [JsonProperty("level")] public int Level { get; init; }
    [JsonProperty("rewards")] public List<Reward> Rewards { get; init; } = [];
}

internal sealed record LevelRewards
{
    [JsonProperty("levelsData")] public List<LevelData> LevelsData { get; init; } = [];
}

internal sealed class RewardsConfigData
{
    [JsonProperty("levelRewards")] public LevelRewards LevelRewards { get; init; } = new();
}

internal interface IRewardsConfigProvider : IRemoteConfigDataProvider<RewardsConfigData>
{
    /// <summary>
    /// Returns a level's rewards on top of its usual gems. If the table doesn't contain the level, these are the gems that the general
    /// config grants for every win, if any.
    /// </summary>
    IReadOnlyList<Reward> GetLevelReward(int level);
}

internal sealed class RewardsConfig : RemoteConfig<RewardsConfig, RewardsConfigData>, IRewardsConfigProvider
{
    private Dictionary<int, LevelData> _levelRewards = [];

    private RewardsConfig() { }

    protected override string DataPath => "Data/Rewards";
    protected override string RemoteConfigPath => "rewards";

    public IReadOnlyList<Reward> GetLevelReward(int level)
    {
        if (_levelRewards.TryGetValue(level, out var data)) return data.Rewards;
        var gems = GeneralConfig.Instance.Data.GemsPerWin;
        return gems > 0 ? [new Reward(RewardType.Jewel, Amount: gems)] : [];
    }

    protected override void OnLoadedData()
    {
        var levels = new Dictionary<int, LevelData>();
        foreach (var level in Data.LevelRewards.LevelsData) levels[level.Level] = level;
        _levelRewards = levels;
    }
}
