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
    Func<Task<Result<ISaveResult>>> Capture(IReadOnlyList<T> saveDataProviders, DateTime stamp);

    Task<SavedState> Read();
}

/// <summary>Saves to the player's document in the cloud.</summary>
public interface ICloudSaveModule : ISaveModule<ICloudSave>
{
    /// <summary>When the local save and the cloud's last held the same state.</summary>
    SyncPoint LastSync { get; }

    /// <summary>Tells which state this machine goes on from. Any other one in the cloud is somebody else's and is left alone.</summary>
    void GoOnFrom(DateTime stamp);

    /// <summary>Remembers which state of the cloud the next start shall take, or that it has done so.</summary>
    Task Choose(DateTime? stamp);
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
