using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Saves the providers' records to one destination, and loads them from it.</summary>
public interface ISaveModule<in T> : IService where T : ISaveDataProvider
{
    /// <summary>Loads the providers from the stored state. If a record is missing, the others are still loaded, but the result is a failure.</summary>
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
    /// Makes the cloud's state replace the local one at the next start, by pretending that nothing has been saved here since the last sync.
    /// </summary>
    /// <param name="localTime">The time of the local state.</param>
    /// <param name="amounts">The amount of each possession in the cloud's state.</param>
    Task ReplaceLocalAtNextStart(DateTime localTime, SavedState cloud, Dictionary<string, int> amounts);

    /// <summary>
    /// The cloud's state, if the player has chosen it over the local one and it has not been saved
    /// here yet. Stored locally, because the cloud may be unavailable at the next start.
    /// </summary>
    SavedState? ChosenState { get; }
}

/// <summary>Saves to a file on this machine.</summary>
internal interface ILocalFileSaveModule : ISaveModule<ILocalFileSave>
{
    Task<SavedState> ReadBackup();

    /// <summary>Marks the stored file as unusable. The next save then renames it instead of overwriting it.</summary>
    void RejectStoredFile();

    /// <summary>Stores a copy of a state in a separate file that later saves don't overwrite.</summary>
    Task KeepCopy(SavedState state);
}
