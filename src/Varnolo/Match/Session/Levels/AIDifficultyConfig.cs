/*
 * Turns remotely configurable rows into the settings for how well a bot plays, looked up by
 * difficulty ID. JSON is deserialized into the data class, whose rows the table hands to its base
 * class through GetRows and GetKey. The public getters only forward to that base class, and
 * CreateFallback supplies the row for an ID that isn't in the table, so callers get usable
 * settings either way.
 */
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

internal interface IAiDifficultyConfigProvider : IRemoteConfigDataProvider<AIDifficultyConfigData>
{
    /// <summary>Returns the settings for a difficulty. For an unknown one, they cover the full range from the worst play to the best.</summary>
    AIDifficultyConfigItem GetAIDifficultyConfig(string? difficultyId);
    IReadOnlyList<AIDifficultyConfigItem> GetAllAIDifficulties();
}

internal sealed class AIDifficultyConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; set; }
    [JsonProperty("aiDifficulties")] public List<AIDifficultyConfigItem> AiDifficulties { get; set; } = [];
}

/// <summary>How well a bot plays: how many moves it looks ahead, and how often it picks the better moves, in percent.</summary>
public sealed class AIDifficultyConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; set; }
    [JsonProperty("difficultyId")] public string? DifficultyId { get; set; }
    /// <summary>
    /// Null when the row omits it, which keeps "no override" distinct from an explicit depth of 0.
    /// </summary>
    [JsonProperty("searchDepthOverride")] public int? SearchDepthOverride { get; set; }
    [JsonProperty("minBotDifficulty")] public float MinBotDifficulty { get; set; }
    [JsonProperty("maxBotDifficulty")] public float MaxBotDifficulty { get; set; }

    /// <summary>Easier ranges for players who have tried a level many times.</summary>
    [JsonProperty("difficultyOverrides")] public List<DifficultyOverrideData>? DifficultyOverrides { get; set; }
    [JsonProperty("keepPlayingDifficultyDecrease")] public int KeepPlayingDifficultyDecrease { get; set; }
    [JsonProperty("boostUsageDifficultyDecrease")] public int BoostUsageDifficultyDecrease { get; set; }
    [JsonProperty("legacySkillDifficultyId")] public string? LegacySkillDifficultyId { get; set; }
    [JsonProperty("filters")] public List<string>? Filters { get; set; }
}

/// <summary>
/// A replacement for the row's own minimum and maximum, tied to a number of losses. The numbers
/// aren't nullable, so a key missing from the JSON becomes 0: an entry without maxBotDifficulty has
/// a maximum of 0, not the row's maximum.
/// </summary>
public sealed record DifficultyOverrideData
{
    [JsonProperty("lossCountThreshold")] public int LossCountThreshold { get; init; }
    [JsonProperty("minBotDifficulty")] public float MinBotDifficulty { get; init; }
    [JsonProperty("maxBotDifficulty")] public float MaxBotDifficulty { get; init; }
}

internal sealed class AIDifficultyConfig : LevelTable<AIDifficultyConfig, AIDifficultyConfigData, AIDifficultyConfigItem>, IAiDifficultyConfigProvider
{
    private AIDifficultyConfig() : base("AIDifficultyConfig", remoteKey: "aiDifficultyConfig", subject: "AI difficulty", reportsMisses: false) { }

    public AIDifficultyConfigItem GetAIDifficultyConfig(string? difficultyId) => Get(difficultyId);

    public IReadOnlyList<AIDifficultyConfigItem> GetAllAIDifficulties() => GetAll();

    protected override List<AIDifficultyConfigItem>? GetRows(AIDifficultyConfigData data) => data.AiDifficulties;

    /// <summary>
    /// Lookups go by difficultyId. The separate id of a row plays no part in them, so changing a
    /// difficultyId breaks whatever refers to it.
    /// </summary>
    protected override string? GetKey(AIDifficultyConfigItem row) => row.DifficultyId;

    /// <summary>
    /// MinBotDifficulty isn't set and so stays 0, which makes the range 0 to 100. Both decreases
    /// are 0 too, and there is no depth override. The lists are empty rather than null, unlike in a
    /// row that omits them.
    /// </summary>
    protected override AIDifficultyConfigItem CreateFallback(string key) => new()
    {
        DifficultyId = key,
        MaxBotDifficulty = 100,
        DifficultyOverrides = [],
        Filters = [],
    };
}
