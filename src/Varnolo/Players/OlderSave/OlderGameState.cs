using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Core.Files;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// The game state in the older save format, as stored in "gamestate.json". Each record is a JSON string
/// in a field of its own. Fields that the file doesn't have are null; empty fields stay empty.
/// </summary>
public sealed class OlderGameState
{
    /// <summary>The version that is written. Older files are converted before they are used.</summary>
    public const int CurrentVersion = 3;

    [JsonProperty("playerId")] public string? PlayerId { get; set; }
    [JsonProperty("sagaLives")] public string? SagaLives { get; set; }
    [JsonProperty("sagaProgression")] public string? SagaProgression { get; set; }
    [JsonProperty("eventSagaProgressions")] public string[] EventSagaProgressions { get; set; } = [];
    [JsonProperty("currencies")] public string? Currencies { get; set; }
    [JsonProperty("playerProfile")] public string? PlayerProfile { get; set; }

    /// <summary>Preserved, but not used.</summary>
    [JsonProperty("forceUpdate")] public int ForceUpdate { get; set; }
    [JsonProperty("version")] public int Version { get; set; }
    [JsonProperty("interstitialAdsData")] public string? InterstitialAdsData { get; set; }
    [JsonProperty("interstitialNoAdsData")] public string? InterstitialNoAdsData { get; set; }
    [JsonProperty("playerSessionData")] public string? PlayerSessionData { get; set; }
    [JsonProperty("playerStats")] public string? PlayerStats { get; set; }

    /// <summary>The older wallet. Not set while the newer one is in use, because that has its own record.</summary>
    [JsonProperty("wallet")] public string? Wallet { get; set; }
    [JsonProperty("firstTimeDisplayTrackingData")] public string? FirstTimeDisplayTrackingData { get; set; }
    [JsonProperty("starTournamentData")] public string? StarTournamentData { get; set; }

    /// <summary>When this state was saved.</summary>
    [JsonProperty("LastUpdated", NullValueHandling = NullValueHandling.Ignore)] public string? LastUpdated { get; set; }

    /// <summary>Preserves fields of other versions of the game.</summary>
    [JsonExtensionData] public Dictionary<string, JToken> Others { get; set; } = [];

    /// <summary>Returns the text of a record that another module owns, by the name of its field.</summary>
    public string? GetRecord(string fieldName) => fieldName switch
    {
        "firstTimeDisplayTrackingData" => FirstTimeDisplayTrackingData,
        "starTournamentData" => StarTournamentData,
        _ => (string?)Others.GetValueOrDefault(fieldName),
    };

    public void SetRecord(string fieldName, string text)
    {
        if (fieldName == "firstTimeDisplayTrackingData") FirstTimeDisplayTrackingData = text;
        else if (fieldName == "starTournamentData") StarTournamentData = text;
        else Others[fieldName] = text;
    }

    /// <summary>Returns the names of records that aren't valid JSON.</summary>
    public List<string> FindUnreadable()
    {
        (string Name, string? Text)[] records =
        [
            (nameof(PlayerProfile), PlayerProfile),
            (nameof(SagaProgression), SagaProgression),
            (nameof(SagaLives), SagaLives),
            (nameof(InterstitialAdsData), InterstitialAdsData),
            (nameof(InterstitialNoAdsData), InterstitialNoAdsData),
            (nameof(PlayerSessionData), PlayerSessionData),
            (nameof(StarTournamentData), StarTournamentData),
        ];
        return [.. records.Where(static record => !string.IsNullOrEmpty(record.Text) && !GuardedFile.IsJson(record.Text)).Select(static record => record.Name)];
    }

    /// <summary>Returns the state as JSON. Records without a value are written as empty texts. Fields of other versions stay as they are.</summary>
    public string ToText()
    {
        var state = JObject.FromObject(this);
        foreach (var property in state.Properties())
            if (property.Value.Type == JTokenType.Null && !Others.ContainsKey(property.Name)) property.Value = "";
        return state.ToString(Formatting.None);
    }

    public static OlderGameState Parse(string text) => JsonText.Read<OlderGameState>(text);
}
