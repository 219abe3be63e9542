using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

/// <summary>How previous matches make the next one easier or harder. <see cref="None"/> changes nothing.</summary>
/// <param name="DifficultyChange">Added to the bot's skill, in percent.</param>
/// <param name="BoosterChange">If positive, the number of extra boosts for the bot. If negative, the number of boost kinds that it loses.</param>
public readonly record struct ResponsiveDifficultyFactors(float DifficultyChange, int LookaheadIncrease, float StartingChanceMultiplier, int BoosterChange)
{
    public static readonly ResponsiveDifficultyFactors None =
        new(DifficultyChange: 0, LookaheadIncrease: 0, StartingChanceMultiplier: 1, BoosterChange: 0);
}

internal interface IResponsiveDifficulty
{
    /// <summary>Returns the changes for a streak, or null for levels that are too low for them.</summary>
    /// <param name="streak">The number of consecutive wins or losses.</param>
    ResponsiveDifficultyFactors? GetFactors(int streak, int level);
}

internal interface IResponsiveLoseDifficultyConfigProvider : IResponsiveDifficulty, IRemoteConfigDataProvider<ResponsiveLoseDifficultyConfigData>;

internal interface IResponsiveWinDifficultyConfigProvider : IResponsiveDifficulty, IRemoteConfigDataProvider<ResponsiveWinDifficultyConfigData>;

internal sealed class ResponsiveLoseDifficultyConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("baselineDownloadPath")] public string? BaselineDownloadPath { get; init; }
    [JsonProperty("levelToActivate")] public int LevelToActivate { get; init; }

    /// <summary>In ascending order of losses.</summary>
    [JsonProperty("responsiveLoseDifficultyFactors")] public List<ResponsiveLoseDifficultyFactors>? Factors { get; init; }
}

/// <summary>How much easier the next match becomes after a number of consecutive losses.</summary>
internal sealed class ResponsiveLoseDifficultyFactors : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }

    /// <summary>The minimum number of consecutive losses.</summary>
    [JsonProperty("last5LevelsLossRecord")] public int? Last5LevelsLossRecord { get; init; }

    /// <summary>Added to the bot's skill. Negative, to help the player.</summary>
    [JsonProperty("aiDifficultyDecrease")] public float? AiDifficultyDecrease { get; init; }

    /// <summary>Added to the number of moves that the bot thinks ahead. Negative, to help the player.</summary>
    [JsonProperty("lookaheadIncrease")] public int? LookaheadIncrease { get; init; }
    [JsonProperty("startingChanceMultiplier")] public float? StartingChanceMultiplier { get; init; }

    /// <summary>The number of boost kinds to take away from the bot.</summary>
    [JsonProperty("fewerAIBoosters")] public int? FewerAIBoosters { get; init; }

    internal ResponsiveDifficultyFactors ToFactors() => new(
        DifficultyChange: AiDifficultyDecrease ?? 0,
        LookaheadIncrease: LookaheadIncrease ?? 0,
        StartingChanceMultiplier: StartingChanceMultiplier ?? 1,
        BoosterChange: -(FewerAIBoosters ?? 0));
}

internal sealed class ResponsiveWinDifficultyConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("baselineDownloadPath")] public string? BaselineDownloadPath { get; init; }
    [JsonProperty("levelToActivate")] public int LevelToActivate { get; init; }

    /// <summary>In ascending order of wins.</summary>
    [JsonProperty("responsiveWinDifficultyFactors")] public List<ResponsiveWinDifficultyFactors>? Factors { get; init; }
}

/// <summary>How much harder the next match becomes after a number of consecutive wins.</summary>
internal sealed class ResponsiveWinDifficultyFactors : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("winCounter")] public int? WinCounter { get; init; }
    [JsonProperty("lookaheadIncrease")] public int? LookaheadIncrease { get; init; }
    [JsonProperty("extraAiBoosters")] public int? ExtraAiBoosters { get; init; }
    [JsonProperty("difficultyIncrease")] public float? DifficultyIncrease { get; init; }
    [JsonProperty("startingChanceMultiplier")] public float? StartingChanceMultiplier { get; init; }

    internal ResponsiveDifficultyFactors ToFactors() => new(
        DifficultyChange: DifficultyIncrease ?? 0,
        LookaheadIncrease: LookaheadIncrease ?? 0,
        StartingChanceMultiplier: StartingChanceMultiplier ?? 1,
        BoosterChange: ExtraAiBoosters ?? 0);
}

internal sealed class ResponsiveLoseDifficultyConfig
    : RemoteConfig<ResponsiveLoseDifficultyConfig, ResponsiveLoseDifficultyConfigData>, IResponsiveLoseDifficultyConfigProvider
{
    private ResponsiveLoseDifficultyConfig() { }

    protected override string DataPath => "Data/ResponsiveLoseDifficulty";
    protected override string RemoteConfigPath => "responsiveLoseDifficulty";

    public ResponsiveDifficultyFactors? GetFactors(int streak, int level)
    {
        if (level < Data.LevelToActivate) return null;
        // Despite its name, the column contains a number of consecutive losses.
        var row = Data.Factors?.FindLast(row => row.Last5LevelsLossRecord <= streak);
        return row?.ToFactors() ?? ResponsiveDifficultyFactors.None;
    }
}

internal sealed class ResponsiveWinDifficultyConfig
    : RemoteConfig<ResponsiveWinDifficultyConfig, ResponsiveWinDifficultyConfigData>, IResponsiveWinDifficultyConfigProvider
{
    private ResponsiveWinDifficultyConfig() { }

    protected override string DataPath => "Data/ResponsiveWinDifficulty";
    protected override string RemoteConfigPath => "responsiveWinDifficulty";

    public ResponsiveDifficultyFactors? GetFactors(int streak, int level)
    {
        if (level < Data.LevelToActivate) return null;
        var row = Data.Factors?.FindLast(row => row.WinCounter <= streak);
        return row?.ToFactors() ?? ResponsiveDifficultyFactors.None;
    }
}
