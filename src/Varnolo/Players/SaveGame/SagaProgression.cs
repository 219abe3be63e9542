using Newtonsoft.Json;

namespace Varnolo.Players.SaveGame;

/// <summary>The player's progress on a map.</summary>
public sealed class SagaProgression(string sagaProgressId)
{
    /// <summary>The last level of the map.</summary>
    public const int LastLevel = 1000;

    /// <summary>Every tenth level has a boss with a chest.</summary>
    internal const int LevelsPerBoss = 10;

    private const int FirstBossChest = LevelsPerBoss;

    /// <summary>The upper limit for the number of a level. A higher number means that the save is damaged.</summary>
    private const int MaxLevels = 100_000;

    [JsonProperty("sagaProgressId")] public string SagaProgressId { get; } = sagaProgressId;

    /// <summary>The highest unlocked level. The player can play it and all levels before it.</summary>
    [JsonProperty("nextLevel")] public int NextLevel { get; set; } = 1;

    /// <summary>The best result on each level, in the order in which the levels were first completed.</summary>
    [JsonProperty("levelStates")] public List<LevelState> LevelStates { get; set; } = [];
    [JsonProperty("nextBossChest")] public int NextBossChest { get; set; } = FirstBossChest;

    public string Serialize() => JsonConvert.SerializeObject(this);

    /// <summary>Loads the progress from JSON. Invalid entries are repaired instead of discarding the player's progress.</summary>
    public void Deserialize(string? text)
    {
        if (SavedRecord.Read<SagaProgression>(text) is not { } stored) return;
        if (!ValidateData(stored))
        {
            Log.Error($"Saga progression failed validation on deserialize. Data string is: {text}");
            Repair(stored);
        }
        LevelStates = stored.LevelStates;
        NextLevel = stored.NextLevel;
        NextBossChest = stored.NextBossChest;
        var isNextChestValid = NextBossChest >= FirstBossChest;
        if (!isNextChestValid) NextBossChest = FindBossFrom(NextLevel);
    }

    public static bool ValidateData(SagaProgression progression) =>
        progression is { NextLevel: >= 1, LevelStates: { } states }
        && states.Count >= progression.NextLevel - 1
        && states.TrueForAll(static state => state is { LevelNumber: >= 1, Stars: >= 0 and <= LevelState.MaxStars, AttemptCount: >= 0 });

    public void ResetData()
    {
        NextLevel = 1;
        LevelStates = [];
        NextBossChest = FirstBossChest;
    }

    /// <summary>Returns the first level with a boss, starting with the given one.</summary>
    private static int FindBossFrom(int level)
    {
        var previousBosses = (level - 1) / LevelsPerBoss;
        return (previousBosses + 1) * LevelsPerBoss;
    }

    private static void Repair(SagaProgression progression)
    {
        var states = (progression.LevelStates ?? []).Where(static state => state is { LevelNumber: >= 1 and < MaxLevels }).ToList();
        foreach (var state in states)
        {
            state.Stars = Math.Clamp(state.Stars, 0, LevelState.MaxStars);
            state.AttemptCount = Math.Max(state.AttemptCount, 0);
        }
        var hasNextLevel = progression.NextLevel is >= 1 and <= MaxLevels;
        if (!hasNextLevel) progression.NextLevel = states.Select(static state => state.LevelNumber).DefaultIfEmpty(0).Max() + 1;
        var savedLevels = states.Select(static state => state.LevelNumber).ToHashSet();
        for (var level = 1; level < progression.NextLevel; level++)
            if (!savedLevels.Contains(level)) states.Add(new(level, stars: 0));
        progression.LevelStates = states;
    }
}

/// <summary>The player's best result on a level.</summary>
public sealed class LevelState(int levelNumber, int stars)
{
    public const int MaxStars = 5;

    [JsonProperty("levelNumber")] public int LevelNumber { get; set; } = levelNumber;

    /// <summary>From 0 to 5: results that are even better than three stars count as 4 and 5.</summary>
    [JsonProperty("stars")] public int Stars { get; set; } = stars;

    /// <summary>The number of recorded results.</summary>
    [JsonProperty("attemptCount")] public int AttemptCount { get; set; }
}
