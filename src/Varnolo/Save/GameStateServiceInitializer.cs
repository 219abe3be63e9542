using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Adds gems and coins to a new player's wallet, with an amount of 0. A wallet without any currencies would count as damaged.</summary>
public interface INewUserWallet : IService
{
    void InitializeNewUserWallet();
}

/// <summary>Loads the player's state once all providers are ready. Code that needs the state awaits this service.</summary>
public sealed partial class GameStateServiceInitializer(TimeSpan? timeout = null) : BaseService(autoInitialize: true)
{
    /// <summary>How long to wait for providers. Without a timeout, a provider that waits for this load would block it forever.</summary>
    private readonly TimeSpan _timeout = timeout ?? TimeSpan.FromSeconds(10);

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial INewUserWallet? NewUserWallet { get; }

    protected override async Task OnInitialize()
    {
        Log.Info("[GameStateServiceInitializer] On Init");
        // Return the task before the providers start, because they may await this service while they initialise.
        await Task.Yield();
        await Features.Initialize();
        await Saves.Initialize();

        Log.Info("[GameStateServiceInitializer] Await All");
        await AwaitProviders();
        Saves.CompleteProviderRegistration();

        Log.Info("[GameStateServiceInitializer] init wallet");
        InitializeNewUserWallet();
        Log.Info("[GameStateServiceInitializer] wallet complete");

        var result = await Saves.TryLoadGameState();
        if (!result.IsSuccess) Log.Error($"Failed to load game state: {result.Error}");
        Log.Info("[GameStateServiceInitializer] Complete");
    }

    /// <summary>
    /// Waits until all providers are ready. Those that fail or take too long are left out of the first load, and loaded when they register.
    /// </summary>
    private async Task AwaitProviders()
    {
        var providers = Saves.ExpectedProviders.ToDictionary(static provider => provider, static provider => provider.Initialize());
        // Wait for the older save file without a timeout. It's on the disk, and the player's progress depends on it.
        var olderSaveFile = providers.Where(static pair => pair.Key is IOlderSaveFile).Select(static pair => pair.Value);
        // Ignore a failure here, because the next step reports it.
        await Task.WhenAll(olderSaveFile).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        try
        {
            await Task.WhenAll(providers.Values).WaitAsync(_timeout, GameClock.Instance);
        }
        catch (Exception exception)
        {
            var missing = providers.Where(static pair => !pair.Value.IsCompletedSuccessfully).Select(static pair => pair.Key.GetType().Name);
            Log.Exception(exception, $"[GameStateServiceInitializer] Continuing without {string.Join(", ", missing)}");
        }
    }

    private void InitializeNewUserWallet()
    {
        try
        {
            NewUserWallet?.InitializeNewUserWallet();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[GameStateServiceInitializer] Failed to initialize new user wallet: {exception.Message}");
        }
    }
}
