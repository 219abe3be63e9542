/*
 * Holds a bot's style of play in two forms: the records that a provider fills from JSON, and the
 * profile that the rest of the code works with. BotProfiles converts the first into the second and
 * looks profiles up by name.
 */
using Newtonsoft.Json;
using Varnolo.Match.Ai.Search;

namespace Varnolo.Match.Ai.Profiles;

public static class BotProfileNames
{
    public const string PacifistBot = "pacifistBot";
    /// <summary>
    /// Must equal a profileId exactly, including case, or BotProfiles.Choose can't find its
    /// fallback.
    /// </summary>
    public const string LegacyBot = "legacyBot";
}

/// <summary>A named style of play.</summary>
public sealed record BotProfile(string Name, HeuristicsData Heuristics, int SearchDepth, float StandardMoveCullWeight);

/// <summary>A style of play in the form that a data provider returns.</summary>
public sealed record BotProfileData
{
    [JsonProperty("profileId")] public string ProfileId { get; init; } = "";
    /// <summary>
    /// The conversion reads only the first entry. If the list is null or empty, all five weights
    /// are 0.
    /// </summary>
    [JsonProperty("heuristics")] public IReadOnlyList<BotHeuristicsDataSimple>? Heuristics { get; init; }
    [JsonProperty("searchDepth")] public int SearchDepth { get; init; }
    [JsonProperty("standardMoveCullWeight")] public float StandardMoveCullWeight { get; init; }
}

public sealed record BotHeuristicsDataSimple
{
    [JsonProperty("winWeight")] public float WinWeight { get; init; }
    [JsonProperty("extraMoveWeight")] public float ExtraMoveWeight { get; init; }
    [JsonProperty("captureWeight")] public float CaptureWeight { get; init; }
    [JsonProperty("storeValueWeight")] public float StoreValueWeight { get; init; }
    [JsonProperty("boostWeight")] public float BoostWeight { get; init; }
}

public interface IBotProfileDataProvider : Core.Services.IService
{
    IReadOnlyList<BotProfileData> GetAllBotProfileData();
    BotProfileData GetBotProfileData(string profileId);
}
