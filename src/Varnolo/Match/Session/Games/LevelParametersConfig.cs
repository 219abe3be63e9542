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
    public PopulatedLevelParameters Populate(int level) => new(
        Level: level,
        StartingPlayerChance: StartingPlayerChance ?? 1,
        MinBotDifficulty: MinBotDifficulty ?? 0,
        MaxBotDifficulty: MaxBotDifficulty ?? 100,
        SearchDepth: SearchDepth ?? 2,
        DifficultyOverrides: DifficultyOverrides,
        WinTargetScore: WinTargetScore ?? 25,
        Player1Board: Player1Board,
        Player2Board: Player2Board,
        Player1Store: Player1Store ?? 0,
        Player2Store: Player2Store ?? 0,
        BossId: BossId,
        LoadoutData: LoadoutData ?? new LoadoutData(Boosts: null, Perk: null),
        LossDifficultyRampUpThreshold: LossDifficultyRampUpThreshold ?? -8,
        LossDifficultyRampUpAmount: LossDifficultyRampUpAmount ?? 1,
        PowerupsStoreCountDifferenceThreshold: PowerupsStoreCountDifferenceThreshold ?? 3,
        BoostUsageDifficultyReduce: BoostUsageDifficultyReduce ?? 0,
        KeepPlayingDifficultyReduce: KeepPlayingDifficultyReduce ?? 0,
        Wares: Wares ?? [],
        Traits: Traits ?? [],
        Backdrop: Backdrop,
        TurnSeconds: TurnSeconds ?? 0,
        LeftOutRule: LeftOutRule,
        EarlierBoards: EarlierBoards);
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
/// <param name="StartingPlayerChance">The probability that player 1 begins, from 0 to 1.</param>
/// <param name="SearchDepth">How many moves the bot thinks ahead.</param>
/// <param name="LossDifficultyRampUpThreshold">The player's lead in stones above which the bot plays better.</param>
/// <param name="LossDifficultyRampUpAmount">Added to the bot's skill above that lead.</param>
/// <param name="PowerupsStoreCountDifferenceThreshold">How many stones a boost must gain for the bot to use it.</param>
/// <param name="BoostUsageDifficultyReduce">Subtracted from the bot's skill when the player uses a boost.</param>
/// <param name="KeepPlayingDifficultyReduce">Subtracted from the bot's skill when the player continues after a lost round.</param>
/// <param name="TurnSeconds">How long a turn may take, or 0 for no limit.</param>
public sealed record PopulatedLevelParameters(
    int Level,
    float StartingPlayerChance,
    float MinBotDifficulty,
    float MaxBotDifficulty,
    int SearchDepth,
    List<LossDifficultyOverrideData>? DifficultyOverrides,
    int WinTargetScore,
    int[]? Player1Board,
    int[]? Player2Board,
    int Player1Store,
    int Player2Store,
    string? BossId,
    LoadoutData LoadoutData,
    int LossDifficultyRampUpThreshold,
    float LossDifficultyRampUpAmount,
    int PowerupsStoreCountDifferenceThreshold,
    int BoostUsageDifficultyReduce,
    int KeepPlayingDifficultyReduce,
    List<string> Wares,
    List<TraitData> Traits,
    string? Backdrop,
    float TurnSeconds = 0,
    string? LeftOutRule = null,
    List<EarlierBoardData>? EarlierBoards = null)
{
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
