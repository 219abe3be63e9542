/*
 * Supplies the playing style of a bot from remotely configurable rows, looked up by profile ID.
 * The table tells its base class where the rows are and which property is their key, and the
 * getters forward to the lookup there. An unknown ID yields a row that has nothing but that ID.
 */
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

internal interface IBotProfileConfigProvider : IRemoteConfigDataProvider<BotProfileConfigData>
{
    BotProfileConfigItem GetBotProfileConfig(string profileId);
    IReadOnlyList<BotProfileConfigItem> GetAllBotProfiles();
}

internal sealed class BotProfileConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; set; }
    [JsonProperty("botProfiles")] public List<BotProfileConfigItem> BotProfiles { get; set; } = [];
}

/// <summary>A bot's style of play. Omitted weights use their defaults.</summary>
public sealed class BotProfileConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; set; }
    [JsonProperty("profileId")] public string? ProfileId { get; set; }
    [JsonProperty("heuristics")] public BotHeuristicsData? Heuristics { get; set; }
    [JsonProperty("searchDepth")] public int? SearchDepth { get; set; }
    [JsonProperty("standardMoveCullWeight")] public float? StandardMoveCullWeight { get; set; }
}

/// <summary>
/// Each weight is nullable so that an omitted one can be told from an explicit 0. With only
/// "winWeight": 2 in the JSON, WinWeight is 2 and the others stay null; if a profile has no
/// heuristics at all, the whole object is null instead.
/// </summary>
public sealed record BotHeuristicsData
{
    [JsonProperty("winWeight")] public float? WinWeight { get; init; }
    [JsonProperty("extraMoveWeight")] public float? ExtraMoveWeight { get; init; }
    [JsonProperty("captureWeight")] public float? CaptureWeight { get; init; }
    [JsonProperty("storeValueWeight")] public float? StoreValueWeight { get; init; }
    [JsonProperty("boostWeight")] public float? BoostWeight { get; init; }
}

internal sealed class BotProfileConfig : LevelTable<BotProfileConfig, BotProfileConfigData, BotProfileConfigItem>, IBotProfileConfigProvider
{
    private BotProfileConfig() : base("BotProfileConfig", remoteKey: "botProfileConfig", subject: "bot profile") { }

    public BotProfileConfigItem GetBotProfileConfig(string profileId) => Get(profileId);

    public IReadOnlyList<BotProfileConfigItem> GetAllBotProfiles() => GetAll();

    protected override List<BotProfileConfigItem>? GetRows(BotProfileConfigData data) => data.BotProfiles;

    protected override string? GetKey(BotProfileConfigItem row) => row.ProfileId;

    /// <summary>
    /// Heuristics, search depth and cull weight stay null here, just as in a row that omits them,
    /// so an unknown profile plays with the defaults. Code that reads a profile must therefore
    /// handle null in each of them.
    /// </summary>
    protected override BotProfileConfigItem CreateFallback(string key) => new() { ProfileId = key };
}
