using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>What one source holds, read but not yet handed to anybody.</summary>
public abstract class SavedState(SourceState state)
{
    public SourceState State { get; } = state;

    /// <summary>
    /// The saves that are part of this state, with itself at the end: of every run of the game the last one. Null where an earlier version
    /// of the game has not noted them.
    /// </summary>
    public virtual IReadOnlyList<string>? Held => null;

    /// <summary>Whether an earlier version of the game has saved it, and has left them as they were.</summary>
    public virtual bool IsOfEarlierVersion => false;

    /// <summary>Whether a provider could make nothing of its record. The next save writes another in its place.</summary>
    public bool HasOddRecords { get; protected set; }

    /// <summary>The wallet as a text, null when the state has none.</summary>
    public abstract string? WalletText { get; }

    /// <summary>
    /// Hands each provider its record. The result lists the fields that were missing or made no sense; their providers
    /// keep what they have.
    /// </summary>
    /// <exception cref="InvalidOperationException">The wallet makes no sense, so the state must not be used.</exception>
    public abstract Result<ISaveResult> LoadInto(IReadOnlyList<ISaveDataProvider> providers);

    /// <summary>The whole state, to be kept aside.</summary>
    public abstract string ToText();

    protected static void AddMissing(ISaveResult result, string fieldName) => result.AddResult(new SaveResult(SaveResultType.FieldNotFound, fieldName));
}
