/*
 * Describes matches as a list of rounds plus optional rules, found by match ID. LevelTable indexes
 * the loaded rows by MatchConfigId. LevelParametersProvider looks up the match of a level and
 * resolves the layout and difficulty IDs of its rounds, so a round here holds only names, not the
 * rows themselves.
 */
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

internal interface IMatchConfigProvider : IRemoteConfigDataProvider<MatchConfigData>
{
    MatchConfigItem GetMatchConfig(string? matchConfigId);
    IReadOnlyList<MatchConfigItem> GetAllMatchConfigs();
}

internal sealed class MatchConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("matchConfigs")] public List<MatchConfigItem>? MatchConfigs { get; init; }
}

/// <summary>The rounds of a match and its additional rules.</summary>
public sealed class MatchConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("matchConfigId")] public string? MatchConfigId { get; init; }
    [JsonProperty("matchModifierId")] public string? MatchModifierId { get; init; }
    /// <summary>
    /// The order matters: the layouts and difficulties in LevelParameters are matched to the rounds
    /// by position. Null if the row omits it.
    /// </summary>
    [JsonProperty("rounds")] public List<MatchRoundData>? Rounds { get; init; }

    /// <summary>The probability that the player starts, from 0 to 1.</summary>
    [JsonProperty("startingPlayerChance")] public float? StartingPlayerChance { get; init; }

    /// <summary>The layout of the stones that are added after a drawn round.</summary>
    [JsonProperty("drawAddStonesLayoutId")] public string? DrawAddStonesLayoutId { get; init; }
}

public sealed record MatchRoundData
{
    [JsonProperty("boardLayoutId")] public string? BoardLayoutId { get; init; }
    [JsonProperty("aiDifficultyId")] public string? AiDifficultyId { get; init; }
    [JsonProperty("winTargetScore")] public int? WinTargetScore { get; init; }
}

internal sealed class MatchConfig : LevelTable<MatchConfig, MatchConfigData, MatchConfigItem>, IMatchConfigProvider
{
    private MatchConfig() : base("MatchConfig", remoteKey: "matchConfig", subject: "match") { }

    public MatchConfigItem GetMatchConfig(string? matchConfigId) => Get(matchConfigId);

    /// <summary>
    /// Can be shorter than the loaded list, because rows without an ID and later duplicates aren't
    /// indexed.
    /// </summary>
    public IReadOnlyList<MatchConfigItem> GetAllMatchConfigs() => GetAll();

    protected override List<MatchConfigItem>? GetRows(MatchConfigData data) => data.MatchConfigs;

    protected override string? GetKey(MatchConfigItem row) => row.MatchConfigId;

    /// <summary>
    /// The starting chance and the stones layout for draws stay null, so code that reads them needs
    /// its own default. With no rounds, the level also ends up without layouts and difficulties.
    /// </summary>
    protected override MatchConfigItem CreateFallback(string key) => new() { MatchConfigId = key, MatchModifierId = "", Rounds = [] };
}
