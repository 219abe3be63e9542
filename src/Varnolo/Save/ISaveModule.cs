using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>A destination to which the providers' records are saved.</summary>
public interface ISaveModule<in T> : IService where T : ISaveDataProvider
{
    /// <summary>
    /// Loads the providers from the stored state. The result is a failure if a record is missing, but the others are loaded anyway.
    /// </summary>
    Task<Result<ISaveResult>> TryLoad(IReadOnlyList<T> saveDataProviders);

    Task<Result<ISaveResult>> TrySave(IReadOnlyList<T> saveDataProviders);

    /// <summary>When the stored state was saved, or the minimum time if there is none.</summary>
    Task<DateTime> GetLastUpdateTime();

    /// <summary>Captures the records as they are now, and returns a function that writes them.</summary>
    Func<Task<Result<ISaveResult>>> Capture(IReadOnlyList<T> saveDataProviders, SaveStamp stamp);

    Task<SavedState> Read();
}

/// <summary>Saves to the player's document in the cloud.</summary>
public interface ICloudSaveModule : ISaveModule<ICloudSave>
{
    SyncPoint LastSync { get; }

    /// <summary>
    /// Makes the cloud's state replace the local one at the next start, as if nothing had been saved here since the last sync.
    /// </summary>
    /// <param name="localTime">The time of the local state.</param>
    /// <param name="amounts">The amounts that the player has in the cloud's state.</param>
    Task ReplaceLocalAtNextStart(DateTime localTime, SavedState cloud, Dictionary<string, int> amounts);

    /// <summary>
    /// The cloud's state that the player has chosen over the local one, until it has
    /// been saved here. Kept because the cloud may be unavailable at the next start.
    /// </summary>
    SavedState? ChosenState { get; }
}

/// <summary>Saves to a file on this machine.</summary>
internal interface ILocalFileSaveModule : ISaveModule<ILocalFileSave>
{
    Task<SavedState> ReadBackup();

    /// <summary>Marks the stored file as unusable. The next save keeps it under another name.</summary>
    void Refuse();

    /// <summary>Stores a state in a separate file that no save overwrites.</summary>
    Task KeepCopy(SavedState state);
}
