using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Saves the providers' records to one destination, and loads them from it.</summary>
public interface ISaveModule<in T> : IService where T : ISaveDataProvider
{
    Task<SavedState> Read();

    /// <summary>Captures the records as they are now, and returns a function that writes them as the save with this ID.</summary>
    Func<Task<Result<ISaveResult>>> Capture(IReadOnlyList<T> saveDataProviders, SaveId id);
}

/// <summary>Saves to the player's document in the cloud.</summary>
public interface ICloudSaveModule : ISaveModule<ICloudSave>
{
    SyncPoint LastSync { get; }

    /// <summary>
    /// Stores the cloud's state on this machine as the <see cref="ChosenState"/>, so that the next start loads it instead of the local one, even offline.
    /// </summary>
    /// <param name="localTime">The time of the local state. If that has changed by the next start, the player has continued with it after all.</param>
    /// <param name="amounts">The amount of each possession in the cloud's state, for later conflicts.</param>
    Task StoreChosenState(DateTime localTime, SavedState cloud, Dictionary<string, int> amounts);

    /// <summary>The cloud's state, if the player has chosen it over the local one and it has not been saved here yet.</summary>
    SavedState? ChosenState { get; }
}

/// <summary>Saves to a file on this machine.</summary>
internal interface ILocalFileSaveModule : ISaveModule<ILocalFileSave>
{
    /// <summary>Reads the state in the file and the one in its backup, latest first. Returns only one if the file is missing or isn't valid JSON.</summary>
    Task<List<SavedState>> ReadVersions();

    /// <summary>Marks the stored file as unusable. The next save then renames it instead of overwriting it.</summary>
    void RejectStoredFile();

    /// <summary>Stores a copy of a state in a separate file that later saves don't overwrite.</summary>
    Task KeepCopy(SavedState state);
}
