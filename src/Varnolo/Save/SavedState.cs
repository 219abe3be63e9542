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

    /// <summary>The saves that this state includes. Empty if an earlier version of the game didn't record them.</summary>
    public virtual SaveHistory History => new();

    /// <summary>The <see cref="SaveStamp"/> of this save as text, or null if it wasn't recorded.</summary>
    public virtual string? SaveId => History.Saves.LastOrDefault() is { } last && IsOwnStamp(last) ? last : null;

    /// <summary>Whether an earlier version of the game made this save without updating <see cref="History"/>.</summary>
    public virtual bool IsOfEarlierVersion => false;

    /// <summary>Whether a record, such as the wallet, can't be used. The next save overwrites such a record.</summary>
    public bool HasInvalidRecords { get; protected internal set; }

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

    /// <summary>Returns <see cref="History"/>. If an earlier version of the game made this save, assumes that it also includes the last sync.</summary>
    public SaveHistory GetHistory(SyncPoint lastSync)
    {
        if (!IsOfEarlierVersion) return History;
        var lastSyncedSave = $"{lastSync.Stamp}";
        return new([.. History.Saves, lastSyncedSave]);
    }

    /// <summary>Whether a recorded stamp has the time of this save. Earlier versions of the game keep the stamp of an older save.</summary>
    protected bool IsOwnStamp(string stamp) => stamp.StartsWith(SaveDateTimeUtils.ToText(Time), StringComparison.Ordinal);
}
