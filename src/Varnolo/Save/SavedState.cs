using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Where a saved state can be stored.</summary>
public enum SaveSource { Cloud = 0, Local = 1, Backup = 2, None = 3 }

public enum SourceCondition
{
    /// <summary>There is no save.</summary>
    Empty,

    /// <summary>The save is damaged or unavailable.</summary>
    Unreadable,

    Readable,
}

/// <summary>Thrown if a saved wallet can't be read. Using the state without it would cost players their gems and coins.</summary>
public sealed class InvalidWalletException(string message, Exception? cause = null) : InvalidOperationException(message, cause);

/// <summary>A saved state that has been read but not loaded into the providers yet.</summary>
public abstract class SavedState(SaveSource source, SourceCondition condition, DateTime time)
{
    public SaveSource Source { get; } = source;

    public SourceCondition Condition { get; } = condition;

    /// <summary>When the state was saved, or the minimum time if unknown.</summary>
    public DateTime Time { get; } = time;

    public bool IsReadable => Condition == SourceCondition.Readable;

    /// <summary>The ID of this save, or null if there is none or it is unknown.</summary>
    public SaveId? Id { get; protected init; }

    /// <summary>The saves that this state certainly includes. See also <see cref="GetLikelyHistory"/>.</summary>
    public SaveHistory History { get; protected init; } = new();

    /// <summary>Whether an earlier version of the game made this save. Those versions don't update the recorded ID and history.</summary>
    public bool IsOfEarlierVersion { get; protected init; }

    /// <summary>Whether to keep a copy of this state, because it has records that couldn't be read and that the next save will overwrite.</summary>
    public bool NeedsCopy { get; protected internal set; }

    /// <summary>The wallet as text, or null if the state has none.</summary>
    public abstract string? WalletText { get; }

    /// <summary>
    /// Loads the records into the providers. The result lists fields that
    /// were missing or invalid; their providers keep their current records.
    /// </summary>
    /// <exception cref="InvalidWalletException">The wallet is invalid, so the state must not be used.</exception>
    public abstract Result<ISaveResult> LoadInto(IReadOnlyList<ISaveDataProvider> providers);

    /// <summary>Returns the complete state as text, to be stored in a file.</summary>
    public abstract string ToText();

    /// <summary>
    /// Returns the saves that this state includes. If an earlier version of the game made this save, it didn't record them.
    /// It is then assumed to have continued from the last sync.
    /// </summary>
    public SaveHistory GetLikelyHistory(SyncPoint lastSync) => IsOfEarlierVersion ? new([.. History.Saves, lastSync.CloudSave]) : History;

    /// <summary>Whether a recorded ID belongs to this save. Earlier versions of the game change the time, but keep the ID of an older save.</summary>
    protected bool IsOwnId(SaveId recordedId) => recordedId.Time == SaveDateTimeUtils.ToWholeSeconds(Time);
}
