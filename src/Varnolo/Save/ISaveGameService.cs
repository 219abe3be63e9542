using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Saves providers to one place or loads them from it, and finds the newest state at start-up.</summary>
public interface ISaveGameService : IService
{
    /// <summary>
    /// Loads from the newest source that makes sense. A state that had parted from the one taken is kept aside.
    /// </summary>
    /// <param name="cloudPatience">How long the cloud may take; without an end if left out.</param>
    /// <returns>
    /// The result of the source taken, which may lack fields. <see cref="SaveResultType.FileNotFound"/> when nothing was
    /// ever saved, <see cref="SaveResultType.FileLoadFailure"/> when nothing could be read.
    /// </returns>
    Task<Result<ISaveResult>> TryLoadLatestGameState(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud, TimeSpan? cloudPatience = null);

    Task<Result<ISaveResult>> TryLoadGameState(FileSaveType fileSaveType, IReadOnlyList<ISaveDataProvider> gameState);
    Task<Result<ISaveResult>> TrySaveGameState(FileSaveType fileSaveType, IReadOnlyList<ISaveDataProvider> gameState);

    /// <summary>Takes all records as they are at this moment. The answer writes them to each of the places.</summary>
    SaveSnapshot Capture(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud);

    /// <summary>Set while the player has to choose between two saves.</summary>
    SaveChoice? Choice { get; }

    /// <summary>What he has chosen. The cloud's save is taken at the next start, the other one replaces it from now on.</summary>
    Task Choose(bool isCloud);

    /// <summary>Where the latest state came from.</summary>
    SaveSource LoadedFrom { get; }

    /// <summary>Loads a provider that came after the others from the state that they got.</summary>
    bool TryLoadLate(ISaveDataProvider provider);
}

/// <summary>One moment of the player's state, with the work that writes it.</summary>
/// <param name="WriteCloud">Null when the cloud was not asked for.</param>
public sealed record SaveSnapshot(Func<Task<Result<ISaveResult>>> WriteLocal, Func<Task<Result<ISaveResult>>>? WriteCloud);
