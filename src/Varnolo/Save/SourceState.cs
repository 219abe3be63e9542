using Newtonsoft.Json;

namespace Varnolo.Save;

/// <summary>Where a saved state can lie.</summary>
public enum SaveSource { Cloud = 0, Local = 1, Backup = 2, None = 3 }

public enum SourceCondition
{
    /// <summary>Nothing was ever saved there.</summary>
    Empty,

    /// <summary>It cannot be read: damaged, or away.</summary>
    Unreadable,

    Readable,
}

/// <param name="Time">When the state was saved; the smallest time when that is not known.</param>
public readonly record struct SourceState(SaveSource Source, SourceCondition Condition, DateTime Time);

/// <summary>What this machine remembers of the time when its own save and the cloud's last were the same.</summary>
/// <param name="Local">The time of the save here. Where a later one lies by now, the player has gone on.</param>
/// <param name="Cloud">The time of the cloud's state.</param>
/// <param name="Purse">What the player had then; null where an earlier version of the game has not noted it, or only what he could spend.</param>
/// <param name="Id">Belongs to the cloud's state as in <see cref="SaveStamp"/>.</param>
/// <param name="Document">The cloud's state itself, where the player has chosen it and it has not come here yet.</param>
public readonly record struct SyncPoint(
    DateTime? Local, DateTime Cloud, Dictionary<string, int>? Purse = null, string? Id = null,
    [property: JsonProperty(NullValueHandling = NullValueHandling.Ignore)] string? Document = null)
{
    [JsonIgnore] public SaveStamp Stamp => new(Cloud, Id);
}
