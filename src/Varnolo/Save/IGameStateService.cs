using Varnolo.Core.Services;

namespace Varnolo.Save;

public enum LoadOutcome
{
    /// <summary>The load has not ended yet.</summary>
    Pending,

    Loaded,

    /// <summary>The newest save was damaged, and the one before it has taken its place.</summary>
    RestoredFromBackup,

    /// <summary>Nothing was ever saved.</summary>
    NewPlayer,

    /// <summary>There are saves, but none can be read. They are kept aside.</summary>
    Damaged,
}

/// <summary>The front door of saving: providers register here and ask for saves.</summary>
public interface IGameStateService : IService
{
    /// <summary>
    /// Tells, while services are wired, that a provider will register as it initialises. The start-up load waits for it.
    /// </summary>
    void ExpectProvider(IService provider) { }

    IReadOnlyList<IService> ExpectedProviders => [];

    /// <summary>How the start-up load went, for whoever tells the player.</summary>
    LoadOutcome Outcome => LoadOutcome.Loaded;

    /// <summary>Whether the player can leave without losing anything.</summary>
    bool IsSafe => true;

    /// <inheritdoc cref="ISaveGameService.Choice"/>
    SaveChoice? Choice => null;

    /// <inheritdoc cref="ISaveGameService.Choose"/>
    Task Choose(bool isCloud) => Task.CompletedTask;

    /// <summary>Raised when this machine does not take saves any more. They are repeated until it does.</summary>
    event Action? OnSavingFailed { add { } remove { } }

    /// <summary>Enters a provider under its field name, which must be free. One that comes after the load is loaded at once.</summary>
    void RegisterProvider(ISaveDataProvider saveDataProvider);

    /// <summary>Loads and saves wait until this has been called.</summary>
    void CompleteProviderRegistration();

    /// <summary>The start-up load of all providers, from the newest source.</summary>
    Task<Result<ISaveResult>> TryLoadGameState();

    /// <summary>Saves all providers: now, or after the start-up load while that runs.</summary>
    Task<Result<ISaveResult>> Save();

    /// <summary>Saves all providers and ends when the state is safe on this machine.</summary>
    Task<Result<ISaveResult>> SaveImmediate();

    /// <summary>Saves at the end of the frame; any number of requests before that become one save.</summary>
    Task<Result<ISaveResult>> SaveDeferred();

    /// <summary>The same for those who don't wait, which is what providers do after a change.</summary>
    void ScheduleSave();
}
