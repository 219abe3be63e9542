using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Save;

/// <summary>The local save file: each provider's text under its name, and when it was saved.</summary>
internal sealed class SerializationContainer
{
    public List<SaveDataWrapper>? GameState { get; set; }
    public string? LastUpdated { get; set; }

    /// <summary>Whose save it is, for a machine that has lost its preferences.</summary>
    [JsonProperty("playerId", NullValueHandling = NullValueHandling.Ignore)] public string? PlayerId { get; set; }

    /// <inheritdoc cref="SavedState.Held"/>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public IReadOnlyList<string>? Held { get; set; }

    /// <summary>The time of the save that noted them. An earlier version of the game keeps them as they were.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public string? HeldAt { get; set; }

    /// <summary>What other versions of the game keep here stays.</summary>
    [JsonExtensionData] public Dictionary<string, JToken>? Others { get; set; }

    [JsonIgnore] public DateTime Time => SaveDateTimeUtils.ParseStringAsDateTime(LastUpdated);

    public SaveDataWrapper? Find(string fieldName) => GameState?.Find(entry => entry.DataFieldName == fieldName);
}

internal sealed record SaveDataWrapper(string? DataFieldName, string? SerializedData);
