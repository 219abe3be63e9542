using Newtonsoft.Json;

namespace Varnolo.Players.Profiles;

/// <summary>How often the player has played a level, and their best result.</summary>
public sealed class CharacterNodeProgress
{
    [JsonProperty("level")] public int Level { get; set; }
    [JsonProperty("rank")] public Rank Rank { get; set; }
    [JsonProperty("numberOfTimesPlayed")] public int NumberOfTimesPlayed { get; set; }
}

/// <summary>The player's progress on a map: levels played, bosses met, and boss chests opened.</summary>
public sealed class CharacterNodeProgressSet
{
    [JsonProperty("id")] public string Id { get; set; } = "";
    [JsonProperty("initialized")] public bool Initialized { get; set; }
    [JsonProperty("eventMatchInProgress")] public bool EventMatchInProgress { get; set; }

    [JsonProperty("challengerRanks")] public List<CharacterNodeProgress> UnlockedLevels { get; set; } = [];

    /// <summary>The level of the highest boss that the player has met, or 0.</summary>
    [JsonProperty("introducedBosses")] public int HighestIntroducedBoss { get; set; }

    /// <summary>The level of the highest boss whose chest the player has opened, or 0.</summary>
    [JsonProperty("openedBossChests")] public int HighestOpenedBossChest { get; set; }
    [JsonProperty("isSagaCompleted")] public bool IsSagaCompleted { get; set; }

    public void UnlockLevel(int level)
    {
        if (FindProgress(level) == null) UnlockedLevels.Add(new() { Level = level });
    }

    /// <summary>Counts a match on the level, won or lost.</summary>
    public void CountMatch(int level)
    {
        UnlockLevel(level);
        FindProgress(level)!.NumberOfTimesPlayed++;
    }

    public void OpenBossChest(int bossLevel) => HighestOpenedBossChest = Math.Max(HighestOpenedBossChest, bossLevel);

    public void SetIntroduced(int bossLevel) => HighestIntroducedBoss = Math.Max(HighestIntroducedBoss, bossLevel);

    internal CharacterNodeProgress? FindProgress(int level) => UnlockedLevels.Find(progress => progress.Level == level);
}
