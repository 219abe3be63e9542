using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Stars;

/// <summary>How many points the moves of a level are worth, and how many points each star needs.</summary>
public interface IStarScoringConfigProvider : IRemoteConfigDataProvider<StarScoringData>
{
    ScoringPoints GetScoringPointsForLevel(int level);
    List<StarThreshold> GetStarThresholdsForLevel(int level);

    /// <summary>Returns the first row that covers the level, or the last row if none does.</summary>
    LevelBasedScoringConfig GetConfigForLevel(int level);
}

public sealed class StarScoringData : IValidatedConfigData
{
    [JsonProperty("levelConfigs")] public List<LevelBasedScoringConfig> LevelConfigs { get; set; } = [];

    public bool ValidateData() => LevelConfigs.Count > 0 && LevelConfigs.TrueForAll(static row => row.StarThresholds is { Count: > 0 });
}

/// <param name="MaxLevel">The highest level that the row applies to.</param>
/// <param name="ScoringPoints">If omitted, the points of the previous row apply.</param>
public sealed record LevelBasedScoringConfig(
    [property: JsonProperty("maxLevel")] int MaxLevel,
    [property: JsonProperty("scoringPoints")] ScoringPoints ScoringPoints,
    [property: JsonProperty("starThresholds")] List<StarThreshold> StarThresholds);

/// <summary>How many points a victory, a stone, a capture and so on are worth.</summary>
/// <param name="FinalDiffPoints">The points for each stone of the player's lead at the end.</param>
public readonly record struct ScoringPoints(
    [property: JsonProperty("victoryPoints")] int VictoryPoints,
    [property: JsonProperty("stoneCollectedPoints")] int StoneCollectedPoints,
    [property: JsonProperty("extraTurnPoints")] int ExtraTurnPoints,
    [property: JsonProperty("capturePoints")] int CapturePoints,
    [property: JsonProperty("boosterUsagePoints")] int BoosterUsagePoints,
    [property: JsonProperty("finalDiffPoints")] int FinalDiffPoints,
    [property: JsonProperty("scoreAboveTargetPoints")] int ScoreAboveTargetPoints,
    [property: JsonProperty("cheatPoints")] int CheatPoints);

public readonly record struct StarThreshold(
    [property: JsonProperty("starLevel")] int StarLevel,
    [property: JsonProperty("pointsRequired")] int PointsRequired);

internal sealed class StarScoringConfigProvider : RemoteConfig<StarScoringConfigProvider, StarScoringData>, IStarScoringConfigProvider
{
    private LevelBasedScoringConfig[] _rows = [];

    private StarScoringConfigProvider() { }

    protected override string DataPath => "Data/StarScoring";
    protected override string RemoteConfigPath => "starScoring";

    public ScoringPoints GetScoringPointsForLevel(int level) => GetConfigForLevel(level).ScoringPoints;

    public List<StarThreshold> GetStarThresholdsForLevel(int level) => GetConfigForLevel(level).StarThresholds;

    public LevelBasedScoringConfig GetConfigForLevel(int level) => Array.Find(_rows, row => row.MaxLevel >= level) ?? _rows[^1];

    protected override void OnLoadedData()
    {
        _rows = [.. Data.LevelConfigs.OrderBy(static row => row.MaxLevel)];
        for (var i = 1; i < _rows.Length; i++)
            if (_rows[i].ScoringPoints == default) _rows[i] = _rows[i] with { ScoringPoints = _rows[i - 1].ScoringPoints };
    }
}
