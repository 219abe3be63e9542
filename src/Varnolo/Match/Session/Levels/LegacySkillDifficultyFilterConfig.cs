/*
 * Supplies the numbers that tune a bot's skill filter, found by skill difficulty ID.
 * DifficultyCalculatorService looks up a row when a difficulty names one, and copies its two
 * thresholds and its bonus into the filter. LevelTable loads and indexes the rows, while the class
 * here supplies the key, the row list and the fallback.
 */
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

internal interface ILegacySkillDifficultyFilterConfigProvider : IRemoteConfigDataProvider<LegacySkillDifficultyFilterConfigData>
{
    LegacySkillDifficultyFilterConfigItem GetLegacySkillDifficultyFilterConfig(string? skillDifficultyId);
    IReadOnlyList<LegacySkillDifficultyFilterConfigItem> GetAllLegacySkillDifficulties();
}

internal sealed class LegacySkillDifficultyFilterConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("legacySkillDifficulties")] public List<LegacySkillDifficultyFilterConfigItem>? LegacySkillDifficulties { get; init; }
}

/// <summary>When a bot considers a boost worth its cost in stones, and how much better it plays when it falls behind.</summary>
internal sealed class LegacySkillDifficultyFilterConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("skillDifficultyId")] public string? SkillDifficultyId { get; init; }
    /// <summary>
    /// Not nullable, so a row that omits this column gets 0. The 9 from CreateFallback applies only
    /// when the whole row is missing.
    /// </summary>
    [JsonProperty("boostThreshold")] public int BoostThreshold { get; init; }
    [JsonProperty("lossThreshold")] public int LossThreshold { get; init; }
    [JsonProperty("lossDifficultyBonus")] public float LossDifficultyBonus { get; init; }
}

internal sealed class LegacySkillDifficultyFilterConfig
    : LevelTable<LegacySkillDifficultyFilterConfig, LegacySkillDifficultyFilterConfigData, LegacySkillDifficultyFilterConfigItem>, ILegacySkillDifficultyFilterConfigProvider
{
    /// <summary>
    /// With reportsMisses off, an unknown ID gives the fallback without a log entry, so a mistyped
    /// ID shows up only in how the bot plays.
    /// </summary>
    private LegacySkillDifficultyFilterConfig()
        : base("LegacySkillDifficultyConfig", remoteKey: "legacySkillDifficultyConfig", subject: "legacy skill difficulty", reportsMisses: false) { }

    public LegacySkillDifficultyFilterConfigItem GetLegacySkillDifficultyFilterConfig(string? skillDifficultyId) => Get(skillDifficultyId);

    public IReadOnlyList<LegacySkillDifficultyFilterConfigItem> GetAllLegacySkillDifficulties() => GetAll();

    protected override List<LegacySkillDifficultyFilterConfigItem>? GetRows(LegacySkillDifficultyFilterConfigData data) => data.LegacySkillDifficulties;

    protected override string? GetKey(LegacySkillDifficultyFilterConfigItem row) => row.SkillDifficultyId;

    /// <summary>
    /// LossDifficultyBonus isn't set and stays 0, so an unknown ID gives the thresholds 9 and -25
    /// and no bonus.
    /// </summary>
    protected override LegacySkillDifficultyFilterConfigItem CreateFallback(string key) => new()
    {
        SkillDifficultyId = key,
        BoostThreshold = 9,
        LossThreshold = -25,
    };
}
