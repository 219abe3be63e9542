using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Finds the newest state at startup, and saves or loads the providers' records.</summary>
public interface ISaveGameService : IService
{
    /// <summary>Loads the newest valid state. If another state has diverged from it, a copy of that state is kept in a separate file.</summary>
    /// <param name="gameState">The providers to load.</param>
    /// <param name="cloudTimeout">How long to wait for the cloud, or null to wait indefinitely.</param>
    /// <returns>
    /// The result for the source that was loaded. It lists records that are missing. The error is <see cref="SaveResultType.FileNotFound"/>
    /// if nothing was ever saved, and <see cref="SaveResultType.FileLoadFailure"/> if nothing could be read.
    /// </returns>
    Task<Result<ISaveResult>> TryLoadLatestGameState(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud, TimeSpan? cloudTimeout = null);

    /// <summary>Captures the current records. The returned snapshot can write them to this machine and to the cloud.</summary>
    SaveSnapshot Capture(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud);

    /// <summary>The two saves that the player has to choose between, or null.</summary>
    SaveChoice? Choice { get; }

    /// <summary>
    /// Applies the player's choice between two saves. If they chose the cloud's, it is loaded at the next start. If they chose the local one,
    /// it replaces the cloud's from now on.
    /// </summary>
    Task ChooseSave(bool isCloud);

    /// <summary>Where the current state was loaded from.</summary>
    SaveSource LoadedFrom { get; }

    /// <summary>Loads a provider that has registered too late to be loaded with the others.</summary>
    void LoadLate(ISaveDataProvider provider, IReadOnlyList<ISaveDataProvider> allProviders);
}

/// <summary>A capture of the player's state, with the functions that write it.</summary>
/// <param name="WriteCloud">Null if the cloud wasn't included.</param>
public sealed record SaveSnapshot(Func<Task<Result<ISaveResult>>> WriteLocal, Func<Task<Result<ISaveResult>>>? WriteCloud);
