using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Save;

/// <summary>The content of the local save file: each provider's text under its name, and when it was saved.</summary>
internal sealed class SerializationContainer
{
    public List<SaveDataWrapper>? GameState { get; set; }
    public string? LastUpdated { get; set; }

    /// <summary>The player's ID, in case the preferences are lost.</summary>
    [JsonProperty("playerId", NullValueHandling = NullValueHandling.Ignore)] public string? PlayerId { get; set; }

    /// <summary>The IDs of the saves that this one includes, as in <see cref="SaveHistory"/>. Its own ID is the last.</summary>
    [JsonProperty("Held", NullValueHandling = NullValueHandling.Ignore)] public IReadOnlyList<string>? IncludedSaves { get; set; }

    /// <summary>
    /// When <see cref="IncludedSaves"/> was updated. Earlier versions of the game only update <see cref="LastUpdated"/>. If the two differ, the list is
    /// outdated.
    /// </summary>
    [JsonProperty("HeldAt", NullValueHandling = NullValueHandling.Ignore)] public string? IncludedSavesUpdated { get; set; }

    /// <summary>Preserves fields of other versions of the game.</summary>
    [JsonExtensionData] public Dictionary<string, JToken>? UnknownFields { get; set; }

    [JsonIgnore] public DateTime Time => SaveDateTimeUtils.ParseStringAsDateTime(LastUpdated);

    public SaveDataWrapper? Find(string fieldName) => GameState?.Find(entry => entry.DataFieldName == fieldName);
}

internal sealed record SaveDataWrapper(string? DataFieldName, string? SerializedData);
