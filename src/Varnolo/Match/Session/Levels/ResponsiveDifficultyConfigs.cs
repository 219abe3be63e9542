using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

/// <summary>How the next match is made easier or harder after others. The usual one changes nothing.</summary>
/// <param name="DifficultyChange">Added to the bot's skill, in percent.</param>
/// <param name="BoosterChange">Boosts more, or kinds of boosts less.</param>
public readonly record struct ResponsiveDifficultyFactors(float DifficultyChange, int LookaheadIncrease, float StartingChanceMultiplier, int BoosterChange)
{
    public static readonly ResponsiveDifficultyFactors None = new(0, 0, 1, 0);
}

internal interface IResponsiveDifficulty
{
    /// <summary>Null below the level from which on there are any.</summary>
    /// <param name="streak">The matches won, or lost, one after the other.</param>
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

/// <summary>Help from that many lost matches on. The changes are added as they stand, so those that help are negative.</summary>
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

/// <summary>More resistance from that many won matches on.</summary>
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
