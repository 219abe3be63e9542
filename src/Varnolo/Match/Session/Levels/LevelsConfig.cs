using System.Globalization;
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

public interface ILevelsConfigProvider : IRemoteConfigDataProvider<LevelsConfigData>
{
    /// <summary>Returns the row of a level, or an empty row if the level is missing.</summary>
    LevelConfigItem GetLevelConfig(int level);
    IReadOnlyList<LevelConfigItem> GetAllLevels();
}

public sealed class LevelsConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("levels")] public List<LevelConfigItem>? Levels { get; init; }
}

/// <summary>The parts of a level, as the names of rows in the other tables.</summary>
public sealed class LevelConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("level")] public int? Level { get; init; }
    [JsonProperty("matchId")] public string? MatchId { get; init; }
    [JsonProperty("characterId")] public string? CharacterId { get; init; }
    [JsonProperty("botProfileId")] public string? BotProfileId { get; init; }
    [JsonProperty("loadoutId")] public string? LoadoutId { get; init; }
    [JsonProperty("backdrop")] public string? Backdrop { get; init; }

    /// <summary>The boss who replaces the character as the opponent, if any.</summary>
    [JsonProperty("bossId")] public string? BossId { get; init; }

    /// <summary>The phrase with the chapter's name. Only set for chapters that change the rules or restore the normal ones.</summary>
    [JsonProperty("chapter")] public string? Chapter { get; init; }
}

internal sealed class LevelsConfig : LevelTable<LevelsConfig, LevelsConfigData, LevelConfigItem>, ILevelsConfigProvider
{
    private LevelsConfig() : base("LevelsConfig", remoteKey: "levelsConfig", subject: "level") { }

    public LevelConfigItem GetLevelConfig(int level) => Get(level.ToString(CultureInfo.InvariantCulture));

    public IReadOnlyList<LevelConfigItem> GetAllLevels() => GetAll();

    protected override List<LevelConfigItem>? GetRows(LevelsConfigData data) => data.Levels;

    protected override string? GetKey(LevelConfigItem row) => row.Level?.ToString(CultureInfo.InvariantCulture);

    /// <summary>Creates the row for a level that the table doesn't have. Such a level gets the defaults of all other tables.</summary>
    protected override LevelConfigItem CreateFallback(string key) => new()
    {
        Level = int.Parse(key, CultureInfo.InvariantCulture),
        MatchId = "",
        CharacterId = "",
        BotProfileId = "",
        LoadoutId = "",
        Backdrop = "",
        BossId = "",
    };
}
