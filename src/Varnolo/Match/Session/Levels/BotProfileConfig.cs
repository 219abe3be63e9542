using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

public interface IBotProfileConfigProvider : IRemoteConfigDataProvider<BotProfileConfigData>
{
    BotProfileConfigItem GetBotProfileConfig(string profileId);
    IReadOnlyList<BotProfileConfigItem> GetAllBotProfiles();
}

public sealed class BotProfileConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; set; }
    [JsonProperty("botProfiles")] public List<BotProfileConfigItem> BotProfiles { get; set; } = [];
}

/// <summary>A bot's style of play. What is left out takes the usual weight.</summary>
public sealed class BotProfileConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; set; }
    [JsonProperty("profileId")] public string? ProfileId { get; set; }
    [JsonProperty("heuristics")] public BotHeuristicsData? Heuristics { get; set; }
    [JsonProperty("searchDepth")] public int? SearchDepth { get; set; }
    [JsonProperty("standardMoveCullWeight")] public float? StandardMoveCullWeight { get; set; }
}

public sealed record BotHeuristicsData
{
    [JsonProperty("winWeight")] public float? WinWeight { get; init; }
    [JsonProperty("extraMoveWeight")] public float? ExtraMoveWeight { get; init; }
    [JsonProperty("captureWeight")] public float? CaptureWeight { get; init; }
    [JsonProperty("storeValueWeight")] public float? StoreValueWeight { get; init; }
    [JsonProperty("boostWeight")] public float? BoostWeight { get; init; }
}

public sealed class BotProfileConfig : RemoteConfig<BotProfileConfig, BotProfileConfigData>, IBotProfileConfigProvider
{
    private Dictionary<string, BotProfileConfigItem> _cache = [];

    private BotProfileConfig() { }

    protected override string DataPath => "Data/LevelParameters/BotProfileConfig";
    protected override string RemoteConfigPath => "botProfileConfig";

    public BotProfileConfigItem GetBotProfileConfig(string profileId)
    {
        if (_cache.TryGetValue(profileId, out var profile)) return profile;
        Log.Error($"Bot profile is not registered: {profileId}");
        return new() { ProfileId = profileId };
    }

    public IReadOnlyList<BotProfileConfigItem> GetAllBotProfiles() => [.. _cache.Values];

    protected override void OnLoadedData() =>
        _cache = LevelTables.Index(Data.BotProfiles, static profile => profile.ProfileId, "[BotProfileConfig] Multiple Config entries found for bot profile ");
}
