using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>One place to which the records of providers are saved.</summary>
public interface ISaveModule<in T> : IService where T : ISaveDataProvider
{
    /// <summary>Fills the providers from the stored state. It fails when a record is missing, though the others are loaded.</summary>
    Task<Result<ISaveResult>> TryLoad(IReadOnlyList<T> saveDataProviders);

    Task<Result<ISaveResult>> TrySave(IReadOnlyList<T> saveDataProviders);

    /// <summary>When the stored state was saved; the smallest time when there is none.</summary>
    Task<DateTime> GetLastUpdateTime();

    /// <summary>Takes the records as they are at this moment, and answers the work that writes them.</summary>
    Func<Task<Result<ISaveResult>>> Capture(IReadOnlyList<T> saveDataProviders, SaveStamp stamp);

    Task<SavedState> Read();
}

/// <summary>Saves to the player's document in the cloud.</summary>
public interface ICloudSaveModule : ISaveModule<ICloudSave>
{
    SyncPoint LastSync { get; }

    /// <summary>Lets the cloud's state take the place of the one here at the next start, as if nothing had been saved here since.</summary>
    /// <param name="local">The time of the one here.</param>
    /// <param name="purse">What the player has in the cloud's.</param>
    Task GiveUp(DateTime local, SavedState cloud, Dictionary<string, int> purse);

    /// <summary>The state for which the one here was given up, until a save has followed it. The next start may find no cloud.</summary>
    SavedState? Chosen { get; }
}

/// <summary>Saves to a file on this machine.</summary>
internal interface ILocalFileSaveModule : ISaveModule<ILocalFileSave>
{
    Task<SavedState> ReadBackup();

    /// <summary>Keeps the stored file aside at the next save, since nobody can use it.</summary>
    void Refuse();

    /// <summary>Stores a state under a name of its own, where no save replaces it.</summary>
    Task KeepAside(SavedState state);
}
