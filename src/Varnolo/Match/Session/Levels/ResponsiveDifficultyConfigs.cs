using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

/// <summary>How previous matches make the next one easier or harder. <see cref="None"/> changes nothing.</summary>
/// <param name="DifficultyChange">Added to the bot's skill, in percent.</param>
/// <param name="BoosterChange">How many more boosts the bot gets or, if negative, how many fewer kinds.</param>
public readonly record struct ResponsiveDifficultyFactors(float DifficultyChange, int LookaheadIncrease, float StartingChanceMultiplier, int BoosterChange)
{
    public static readonly ResponsiveDifficultyFactors None = new(0, 0, 1, 0);
}

internal interface IResponsiveDifficulty
{
    /// <summary>Returns null below the level at which these changes begin.</summary>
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
    [JsonProperty("responsiveLoseDifficultyFactors")] public List<ResponsiveLoseDifficultyFactors>? Factors { get; init; }
}

/// <summary>
/// Helps the player after this many consecutive losses. The changes to difficulty and lookahead
/// are added as they are, so those that help are negative. The number of boosters is positive.
/// </summary>
internal sealed class ResponsiveLoseDifficultyFactors : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("last5LevelsLossRecord")] public int? Last5LevelsLossRecord { get; init; }
    [JsonProperty("aiDifficultyDecrease")] public float? AiDifficultyDecrease { get; init; }
    [JsonProperty("lookaheadIncrease")] public int? LookaheadIncrease { get; init; }
    [JsonProperty("startingChanceMultiplier")] public float? StartingChanceMultiplier { get; init; }
    [JsonProperty("fewerAIBoosters")] public int? FewerAIBoosters { get; init; }
}

internal sealed class ResponsiveWinDifficultyConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("baselineDownloadPath")] public string? BaselineDownloadPath { get; init; }
    [JsonProperty("levelToActivate")] public int LevelToActivate { get; init; }
    [JsonProperty("responsiveWinDifficultyFactors")] public List<ResponsiveWinDifficultyFactors>? Factors { get; init; }
}

/// <summary>Makes the next match harder after this many consecutive wins.</summary>
internal sealed class ResponsiveWinDifficultyFactors : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("winCounter")] public int? WinCounter { get; init; }
    [JsonProperty("lookaheadIncrease")] public int? LookaheadIncrease { get; init; }
    [JsonProperty("extraAiBoosters")] public int? ExtraAiBoosters { get; init; }
    [JsonProperty("difficultyIncrease")] public float? DifficultyIncrease { get; init; }
    [JsonProperty("startingChanceMultiplier")] public float? StartingChanceMultiplier { get; init; }
}

internal sealed class ResponsiveLoseDifficultyConfig
    : RemoteConfig<ResponsiveLoseDifficultyConfig, ResponsiveLoseDifficultyConfigData>, IResponsiveLoseDifficultyConfigProvider
{
    private ResponsiveLoseDifficultyConfig() { }

    protected override string DataPath => "Data/ResponsiveLoseDifficulty";
    protected override string RemoteConfigPath => "responsiveLoseDifficulty";

    public ResponsiveDifficultyFactors? GetFactors(int streak, int level) => level < Data.LevelToActivate ? null
        : Data.Factors?.FindLast(row => row.Last5LevelsLossRecord <= streak) is not { } row ? ResponsiveDifficultyFactors.None
        : new(row.AiDifficultyDecrease ?? 0, row.LookaheadIncrease ?? 0, row.StartingChanceMultiplier ?? 1, -(row.FewerAIBoosters ?? 0));
}

internal sealed class ResponsiveWinDifficultyConfig
    : RemoteConfig<ResponsiveWinDifficultyConfig, ResponsiveWinDifficultyConfigData>, IResponsiveWinDifficultyConfigProvider
{
    private ResponsiveWinDifficultyConfig() { }

    protected override string DataPath => "Data/ResponsiveWinDifficulty";
    protected override string RemoteConfigPath => "responsiveWinDifficulty";

    public ResponsiveDifficultyFactors? GetFactors(int streak, int level) => level < Data.LevelToActivate ? null
        : Data.Factors?.FindLast(row => row.WinCounter <= streak) is not { } row ? ResponsiveDifficultyFactors.None
        : new(row.DifficultyIncrease ?? 0, row.LookaheadIncrease ?? 0, row.StartingChanceMultiplier ?? 1, row.ExtraAiBoosters ?? 0);
}
