using Varnolo.Core.Services;

namespace Varnolo.Save;

public enum LoadOutcome
{
    /// <summary>The load hasn't finished yet.</summary>
    Pending,

    Loaded,

    /// <summary>The latest save was damaged, so the previous one was loaded.</summary>
    RestoredFromBackup,

    /// <summary>There are no saves.</summary>
    NewPlayer,

    /// <summary>There are saves, but none can be read. Their files are kept.</summary>
    Damaged,
}

/// <summary>Loads and saves the player's state. Providers register here and request saves.</summary>
public interface IGameStateService : IService
{
    /// <summary>
    /// Makes the startup load wait for a provider that will register when it initialises. Called while services are being injected.
    /// </summary>
    void ExpectProvider(IService provider);

    IReadOnlyList<IService> ExpectedProviders { get; }

    /// <summary>The result of the startup load, for messages to the player.</summary>
    LoadOutcome Outcome { get; }

    /// <summary>Whether everything has been saved, so that the player can quit without losing anything.</summary>
    bool IsSafe { get; }

    /// <inheritdoc cref="ISaveGameService.Choice"/>
    SaveChoice? Choice { get; }

    /// <inheritdoc cref="ISaveGameService.ChooseSave"/>
    Task ChooseSave(bool isCloud);

    /// <summary>Raised when saving on this machine starts to fail. Saving is then retried until it succeeds.</summary>
    event Action? OnSavingFailed;

    /// <summary>
    /// Registers a provider under its field name, which must be unique. A
    /// provider that registers after the startup load is loaded immediately.
    /// </summary>
    void RegisterProvider(ISaveDataProvider saveDataProvider);

    /// <summary>Marks all providers as registered. Loads and saves wait for this.</summary>
    void CompleteProviderRegistration();

    /// <summary>Loads all providers from the newest source at startup.</summary>
    Task<Result<ISaveResult>> TryLoadGameState();

    /// <summary>
    /// Saves all providers immediately or, if the startup load is still running, after it. Returns once the state is stored on this machine.
    /// </summary>
    Task<Result<ISaveResult>> SaveImmediate();

    /// <summary>Saves on this machine and in the cloud, and waits for both. Succeeds if the state is stored in one of them.</summary>
    Task<Result<ISaveResult>> SaveGameState();

    /// <summary>Saves at the end of the next frame. All requests made until then are combined into one save.</summary>
    Task<Result<ISaveResult>> SaveDeferred();

    /// <summary>Like <see cref="SaveDeferred"/>, but without waiting. Providers call this after a change.</summary>
    void ScheduleSave();
}
