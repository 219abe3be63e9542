using Newtonsoft.Json;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Players.Loadouts;

namespace Varnolo.Match.Session.Games;

public interface ILevelParametersConfigProvider : IRemoteConfigDataProvider<LevelParametersConfigData>
{
    /// <summary>Returns a complete set of values, even for unknown levels.</summary>
    PopulatedLevelParameters GetLevelParameters(int level);
}

public sealed class LevelParametersConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("levelParameters")] public List<LevelParameters>? LevelParameters { get; init; }
}

/// <summary>All settings of a level, in a single row. The other level tables are generated from it. Omitted values use their defaults.</summary>
public sealed class LevelParameters : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("level")] public int? Level { get; init; }
    [JsonProperty("startingPlayerChance")] public float? StartingPlayerChance { get; init; }
    [JsonProperty("minBotDifficulty")] public float? MinBotDifficulty { get; init; }
    [JsonProperty("maxBotDifficulty")] public float? MaxBotDifficulty { get; init; }
    [JsonProperty("searchDepth")] public int? SearchDepth { get; init; }
    [JsonProperty("difficultyOverrides")] public List<LossDifficultyOverrideData>? DifficultyOverrides { get; init; }
    [JsonProperty("winTargetScore")] public int? WinTargetScore { get; init; }
    [JsonProperty("player1Board")] public int[]? Player1Board { get; init; }
    [JsonProperty("player2Board")] public int[]? Player2Board { get; init; }
    [JsonProperty("player1Store")] public int? Player1Store { get; init; }
    [JsonProperty("player2Store")] public int? Player2Store { get; init; }
    [JsonProperty("bossId")] public string? BossId { get; init; }
    [JsonProperty("loadoutData")] public LoadoutData? LoadoutData { get; init; }
    [JsonProperty("lossDifficultyRampUpThreshold")] public int? LossDifficultyRampUpThreshold { get; init; }
    [JsonProperty("lossDifficultyRampUpAmount")] public float? LossDifficultyRampUpAmount { get; init; }
    [JsonProperty("powerupsStoreCountDifferenceThreshold")] public int? PowerupsStoreCountDifferenceThreshold { get; init; }
    [JsonProperty("boostUsageDifficultyReduce")] public int? BoostUsageDifficultyReduce { get; init; }
    [JsonProperty("keepPlayingDifficultyReduce")] public int? KeepPlayingDifficultyReduce { get; init; }
    [JsonProperty("wares")] public List<string>? Wares { get; init; }
    [JsonProperty("traits")] public List<TraitData>? Traits { get; init; }
    [JsonProperty("backdrop")] public string? Backdrop { get; init; }

    /// <summary>How long a turn may take, if there is a time limit.</summary>
    [JsonProperty("turnSeconds")] public float? TurnSeconds { get; init; }

    /// <summary>A rule that doesn't apply in this level: one of <see cref="Engine.MatchModifierType"/>.</summary>
    [JsonProperty("leftOutRule")] public string? LeftOutRule { get; init; }

    /// <summary>The boards of the first rounds against a boss.</summary>
    [JsonProperty("earlierBoards")] public List<EarlierBoardData>? EarlierBoards { get; init; }

    /// <summary>The phrase with the chapter's name. Only set for chapters that change the rules or restore the normal ones.</summary>
    [JsonProperty("chapter")] public string? Chapter { get; init; }

    /// <summary>The opponent's style of play.</summary>
    [JsonProperty("botProfileId")] public string? BotProfileId { get; init; }

    /// <summary>Returns the settings with defaults for those that the row omits.</summary>
    public PopulatedLevelParameters Populate(int level) => new(level, this);
}

public sealed record EarlierBoardData
{
    [JsonProperty("player1Board")] public int[]? Player1Board { get; init; }
    [JsonProperty("player2Board")] public int[]? Player2Board { get; init; }
}

/// <summary>Another difficulty, and possibly other boards, for players who have tried the level many times.</summary>
public sealed record LossDifficultyOverrideData
{
    [JsonProperty("lossCountThreshold")] public int LossCountThreshold { get; init; }
    [JsonProperty("minBotDifficulty")] public float MinBotDifficulty { get; init; }
    [JsonProperty("maxBotDifficulty")] public float MaxBotDifficulty { get; init; }
    [JsonProperty("player1Board")] public int[]? Player1Board { get; init; }
    [JsonProperty("player2Board")] public int[]? Player2Board { get; init; }
}

/// <summary>The settings of a level without gaps. Bots have a skill ("difficulty") in percent, and player 1 is the person at this machine.</summary>
/// <param name="Row">Contains only the settings that differ from the defaults.</param>
public sealed record PopulatedLevelParameters(int Level, LevelParameters Row)
{
    /// <summary>The probability that player 1 begins, from 0 to 1.</summary>
    public float StartingPlayerChance { get; init; } = Row.StartingPlayerChance ?? 1;

    public float MinBotDifficulty { get; init; } = Row.MinBotDifficulty ?? 0;
    public float MaxBotDifficulty { get; init; } = Row.MaxBotDifficulty ?? 100;

    /// <summary>How many moves the bot thinks ahead.</summary>
    public int SearchDepth { get; init; } = Row.SearchDepth ?? 2;

    /// <summary>
    /// With -8, the bot of the newer board plays better until it leads by 8 stones. On the older board, it plays better once it's behind by 8.
    /// </summary>
    public int LossDifficultyRampUpThreshold { get; init; } = Row.LossDifficultyRampUpThreshold ?? -8;

    /// <summary>Added to the bot's skill while it plays better.</summary>
    public float LossDifficultyRampUpAmount { get; init; } = Row.LossDifficultyRampUpAmount ?? 1;

    /// <summary>How many stones a boost must gain for the bot to use it.</summary>
    public int PowerupsStoreCountDifferenceThreshold { get; init; } = Row.PowerupsStoreCountDifferenceThreshold ?? 3;

    /// <summary>Subtracted from the bot's skill when the player uses a boost.</summary>
    public int BoostUsageDifficultyReduce { get; init; } = Row.BoostUsageDifficultyReduce ?? 0;

    /// <summary>Subtracted from the bot's skill when the player continues after a lost round.</summary>
    public int KeepPlayingDifficultyReduce { get; init; } = Row.KeepPlayingDifficultyReduce ?? 0;

    public List<LossDifficultyOverrideData>? DifficultyOverrides { get; init; } = Row.DifficultyOverrides;

    public int WinTargetScore { get; init; } = Row.WinTargetScore ?? 25;
    public int[]? Player1Board { get; init; } = Row.Player1Board;
    public int[]? Player2Board { get; init; } = Row.Player2Board;
    public int Player1Store { get; init; } = Row.Player1Store ?? 0;
    public int Player2Store { get; init; } = Row.Player2Store ?? 0;
    public List<EarlierBoardData>? EarlierBoards { get; init; } = Row.EarlierBoards;

    /// <summary>How long a turn may take, or 0 for no limit.</summary>
    public float TurnSeconds { get; init; } = Row.TurnSeconds ?? 0;
    public string? LeftOutRule { get; init; } = Row.LeftOutRule;

    public string? BossId { get; init; } = Row.BossId;
    public LoadoutData LoadoutData { get; init; } = Row.LoadoutData ?? new LoadoutData(Boosts: null, Perk: null);
    public List<string> Wares { get; init; } = Row.Wares ?? [];
    public List<TraitData> Traits { get; init; } = Row.Traits ?? [];
    public string? Backdrop { get; init; } = Row.Backdrop;

    /// <summary>Returns easier settings for a player who has tried the level many times, or the same settings for everybody else.</summary>
    public PopulatedLevelParameters EaseAfter(int attempts)
    {
        var easier = attempts < 1 ? null : DifficultyOverrides?.FindLast(row => row.LossCountThreshold <= attempts);
        if (easier == null) return this;
        return this with
        {
            MinBotDifficulty = easier.MinBotDifficulty,
            MaxBotDifficulty = easier.MaxBotDifficulty,
            Player1Board = easier.Player1Board is { Length: > 0 } ? easier.Player1Board : Player1Board,
            Player2Board = easier.Player2Board is { Length: > 0 } ? easier.Player2Board : Player2Board,
        };
    }
}

internal sealed class LevelParametersConfig : RemoteConfig<LevelParametersConfig, LevelParametersConfigData>, ILevelParametersConfigProvider
{
    private Dictionary<int, LevelParameters> _levels = [];

    private LevelParametersConfig() { }

    protected override string DataPath => "Data/LevelParameters";
    protected override string RemoteConfigPath => "levelParameters";

    public PopulatedLevelParameters GetLevelParameters(int level) => (_levels.GetValueOrDefault(level) ?? new()).Populate(level);

    protected override void OnLoadedData()
    {
        var levels = new Dictionary<int, LevelParameters>();
        foreach (var row in Data.LevelParameters ?? [])
            if (row.Level is { } level && !levels.TryAdd(level, row)) Log.Error($"[LevelParametersConfig] Multiple Config entries found for level {level}");
        _levels = levels;
    }
}
