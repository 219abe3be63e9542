using Newtonsoft.Json;

namespace Varnolo.Save;

/// <summary>What this machine remembers about the last time the local save and the cloud's were in sync.</summary>
/// <param name="LocalTime">The time of the local save. If there is a later one, the player has continued here.</param>
/// <param name="CloudTime">The time of the cloud's save.</param>
/// <param name="Amounts">
/// What the player had at that time. Earlier versions of the game recorded nothing (null) or only what can be spent.
/// </param>
/// <param name="CloudOrigin">Which run of the game made the cloud's save, as in <see cref="SaveId"/>.</param>
/// <param name="ChosenCloudState">The cloud's state, if the player has chosen it and it hasn't been saved here yet.</param>
public readonly record struct SyncPoint(
    [property: JsonProperty("Local")] DateTime? LocalTime,
    [property: JsonProperty("Cloud")] DateTime CloudTime,
    [property: JsonProperty("Purse")] Dictionary<string, int>? Amounts = null,
    [property: JsonProperty("Id")] string? CloudOrigin = null,
    [property: JsonProperty("Document", NullValueHandling = NullValueHandling.Ignore)] string? ChosenCloudState = null)
{
    /// <summary>The cloud's save at that time.</summary>
    [JsonIgnore] public SaveId CloudSave => new(CloudTime, CloudOrigin);
}
