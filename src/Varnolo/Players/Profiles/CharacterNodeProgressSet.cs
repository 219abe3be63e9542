using Newtonsoft.Json;

namespace Varnolo.Players.Profiles;

/// <summary>How often the player has played a level, and their best result.</summary>
public sealed class CharacterNodeProgress
{
    [JsonProperty("level")] public int Level { get; set; }
    [JsonProperty("rank")] public Rank Rank { get; set; }
    [JsonProperty("numberOfTimesPlayed")] public int NumberOfTimesPlayed { get; set; }
}

/// <summary>
/// The player's progress on a map: levels played, bosses met, and boss chests opened. "Challenger" in names means a level, because each level has one opponent.
/// </summary>
public sealed class CharacterNodeProgressSet
{
    [JsonProperty("id")] public string Id { get; set; } = "";
    [JsonProperty("initialized")] public bool Initialized { get; set; }
    [JsonProperty("eventMatchInProgress")] public bool EventMatchInProgress { get; set; }

    /// <summary>The progress on each unlocked level.</summary>
    [JsonProperty("challengerRanks")] public List<CharacterNodeProgress> ChallengerRanks { get; set; } = [];

    /// <summary>The level of the highest boss that the player has met.</summary>
    [JsonProperty("introducedBosses")] public int IntroducedBosses { get; set; }

    /// <summary>The level of the highest boss whose chest the player has opened.</summary>
    [JsonProperty("openedBossChests")] public int OpenedBossChests { get; set; }
    [JsonProperty("isSagaCompleted")] public bool IsSagaCompleted { get; set; }

    /// <summary>Unlocks a level.</summary>
    public void UnlockChallenger(int level)
    {
        if (FindProgress(level) == null) ChallengerRanks.Add(new() { Level = level });
    }

    /// <summary>Counts a match on the level, won or lost.</summary>
    public void CountMatch(int level)
    {
        UnlockChallenger(level);
        FindProgress(level)!.NumberOfTimesPlayed++;
    }

    public void OpenBossChest(int bossLevel) => OpenedBossChests = Math.Max(OpenedBossChests, bossLevel);

    /// <summary>Whether the player has opened the boss's chest.</summary>
    public bool IsBossChestUnlocked(int bossLevel) => OpenedBossChests >= bossLevel;

    public void SetIntroduced(int bossLevel) => IntroducedBosses = Math.Max(IntroducedBosses, bossLevel);

    /// <summary>Whether the player has played all levels that they have unlocked.</summary>
    public bool IsChallengersComplete()
    {
        if (ChallengerRanks.MaxBy(static progress => progress.Level) is not { } current) return false;
        // Levels are unlocked one by one, so all levels below the current one have been played.
        var playedCount = current.NumberOfTimesPlayed > 0 ? current.Level : current.Level - 1;
        var unlockedCount = ChallengerRanks.Count;
        return playedCount >= unlockedCount;
    }

    private CharacterNodeProgress? FindProgress(int level) => ChallengerRanks.Find(progress => progress.Level == level);
}
