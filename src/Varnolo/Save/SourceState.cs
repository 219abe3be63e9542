using Newtonsoft.Json;

namespace Varnolo.Save;

/// <summary>Where a saved state can be stored.</summary>
public enum SaveSource { Cloud = 0, Local = 1, Backup = 2, None = 3 }

public enum SourceCondition
{
    /// <summary>Nothing was ever saved there.</summary>
    Empty,

    /// <summary>It is damaged or unavailable.</summary>
    Unreadable,

    Readable,
}

/// <param name="Time">When the state was saved, or the minimum time if unknown.</param>
public readonly record struct SourceState(SaveSource Source, SourceCondition Condition, DateTime Time);

/// <summary>What this machine remembers about the last time when its own save and the cloud's were the same.</summary>
/// <param name="Local">The time of the local save. If the local save is later than this, the player has continued here.</param>
/// <param name="Cloud">The time of the cloud's state.</param>
/// <param name="Purse">
/// What the player had then. Null if an earlier version of the game didn't record it; some versions recorded only what can be spent.
/// </param>
/// <param name="Id">The run ID of the cloud's state, as in <see cref="SaveStamp"/>.</param>
/// <param name="Document">The cloud's state, if the player has chosen it and it has not been saved here yet.</param>
public readonly record struct SyncPoint(
    DateTime? Local, DateTime Cloud, Dictionary<string, int>? Purse = null, string? Id = null,
    [property: JsonProperty(NullValueHandling = NullValueHandling.Ignore)] string? Document = null)
{
    [JsonIgnore] public SaveStamp Stamp => new(Cloud, Id);
}
