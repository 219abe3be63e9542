using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Core.Files;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// The older generation's game state as "gamestate.json" keeps it. Each record is a JSON text of its own inside a text
/// field. A field that the file lacks is null, and an empty one is empty.
/// </summary>
public sealed class OlderGameState
{
    /// <summary>The version that is written. Files of earlier ones are converted before anybody reads them.</summary>
    public const int CurrentVersion = 3;

    [JsonProperty("playerId")] public string? PlayerId { get; set; }
    [JsonProperty("sagaLives")] public string? SagaLives { get; set; }
    [JsonProperty("sagaProgression")] public string? SagaProgression { get; set; }
    [JsonProperty("eventSagaProgressions")] public string[] EventSagaProgressions { get; set; } = [];
    [JsonProperty("currencies")] public string? Currencies { get; set; }
    [JsonProperty("playerProfile")] public string? PlayerProfile { get; set; }

    /// <summary>Carried through as it was found.</summary>
    [JsonProperty("forceUpdate")] public int ForceUpdate { get; set; }
    [JsonProperty("version")] public int Version { get; set; }
    [JsonProperty("interstitialAdsData")] public string? InterstitialAdsData { get; set; }
    [JsonProperty("interstitialNoAdsData")] public string? InterstitialNoAdsData { get; set; }
    [JsonProperty("playerSessionData")] public string? PlayerSessionData { get; set; }
    [JsonProperty("playerStats")] public string? PlayerStats { get; set; }

    /// <summary>The older wallet. Empty since the newer one has a record of its own.</summary>
    [JsonProperty("wallet")] public string? Wallet { get; set; }
    [JsonProperty("firstTimeDisplayTrackingData")] public string? FirstTimeDisplayTrackingData { get; set; }
    [JsonProperty("starTournamentData")] public string? StarTournamentData { get; set; }

    /// <summary>The time of the save that this state belongs to.</summary>
    [JsonProperty("LastUpdated", NullValueHandling = NullValueHandling.Ignore)] public string? LastUpdated { get; set; }

    /// <summary>What other versions of the game keep here.</summary>
    [JsonExtensionData] public Dictionary<string, JToken> Others { get; set; } = [];

    /// <summary>The text of a record that this room does not know, by the name of its field.</summary>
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

    /// <summary>The records that are no JSON texts.</summary>
    public List<string> FindUnreadable() =>
    [
        .. from record in ((string Name, string? Text)[])
            [
                (nameof(PlayerProfile), PlayerProfile), (nameof(SagaProgression), SagaProgression), (nameof(SagaLives), SagaLives),
                (nameof(InterstitialAdsData), InterstitialAdsData), (nameof(InterstitialNoAdsData), InterstitialNoAdsData),
                (nameof(PlayerSessionData), PlayerSessionData), (nameof(StarTournamentData), StarTournamentData),
            ]
           where !string.IsNullOrEmpty(record.Text) && !GuardedFile.IsJson(record.Text)
           select record.Name,
    ];

    public string ToText()
    {
        var state = JObject.FromObject(this);
        foreach (var property in state.Properties())
            if (property.Value.Type == JTokenType.Null && !Others.ContainsKey(property.Name)) property.Value = "";
        return state.ToString(Formatting.None);
    }

    public static OlderGameState Parse(string text) => JsonText.Read<OlderGameState>(text);
}
