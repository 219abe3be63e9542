using Varnolo.Core.Services;

namespace Varnolo.Save;

public enum LoadOutcome
{
    /// <summary>The load has not ended yet.</summary>
    Pending,

    Loaded,

    /// <summary>The latest save was damaged, so the previous one was loaded.</summary>
    RestoredFromBackup,

    /// <summary>Nothing was ever saved.</summary>
    NewPlayer,

    /// <summary>There are saves, but none can be read. Their files are kept.</summary>
    Damaged,
}

/// <summary>The entry point for saving. Providers register here and request saves.</summary>
public interface IGameStateService : IService
{
    /// <summary>
    /// Announces, while services are being wired, that a provider will register when it initialises. The start-up load waits for it.
    /// </summary>
    void ExpectProvider(IService provider) { }

    IReadOnlyList<IService> ExpectedProviders => [];

    /// <summary>The result of the start-up load, for messages to the player.</summary>
    LoadOutcome Outcome => LoadOutcome.Loaded;

    /// <summary>Whether the player can quit without losing anything.</summary>
    bool IsSafe => true;

    /// <inheritdoc cref="ISaveGameService.Choice"/>
    SaveChoice? Choice => null;

    /// <inheritdoc cref="ISaveGameService.Choose"/>
    Task Choose(bool isCloud) => Task.CompletedTask;

    /// <summary>Raised when saving on this machine starts to fail. Failed saves are repeated until one succeeds.</summary>
    event Action? OnSavingFailed { add { } remove { } }

    /// <summary>
    /// Registers a provider under its field name, which must be unique. A
    /// provider that registers after the start-up load is loaded immediately.
    /// </summary>
    void RegisterProvider(ISaveDataProvider saveDataProvider);

    /// <summary>Loads and saves wait until this has been called.</summary>
    void CompleteProviderRegistration();

    /// <summary>Loads all providers from the newest source at start-up.</summary>
    Task<Result<ISaveResult>> TryLoadGameState();

    /// <summary>Saves all providers immediately, or after the start-up load if that is still running.</summary>
    Task<Result<ISaveResult>> Save();

    /// <summary>Saves all providers and returns when the state is safe on this machine.</summary>
    Task<Result<ISaveResult>> SaveImmediate();

    /// <summary>Saves at the end of the next frame. All requests made until then are combined into one save.</summary>
    Task<Result<ISaveResult>> SaveDeferred();

    /// <summary>Like <see cref="SaveDeferred"/>, but without waiting. Providers call this after a change.</summary>
    void ScheduleSave();
}
