using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Gives a new player the currencies that every wallet has, before the first load.</summary>
public interface INewUserWallet : IService
{
    void InitializeNewUserWallet();
}

/// <summary>Waits for all providers and then loads them. Code that needs the player's state awaits this service.</summary>
public sealed partial class GameStateServiceInitializer(TimeSpan? timeout = null) : BaseService(autoInitialize: true)
{
    /// <summary>How long to wait for providers. One that itself waits for this load, directly or indirectly, would never finish.</summary>
    private readonly TimeSpan _timeout = timeout ?? TimeSpan.FromSeconds(10);

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial INewUserWallet? NewUserWallet { get; }

    protected override async Task OnInitialize()
    {
        Log.Info("[GameStateServiceInitializer] On Init");
        // A provider may await this service while it initialises, so the task must exist before the providers start.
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
    /// Waits for all providers. The load starts without those that fail or take too long, which are loaded when they register.
    /// </summary>
    private async Task AwaitProviders()
    {
        var providers = Saves.ExpectedProviders.ToDictionary(static provider => provider, static provider => provider.Initialize());
        // Providers with their own file have no timeout. They only wait for the disk, and without them the player would lose all progress.
        await Task.WhenAll(from pair in providers where pair.Key is IOwnFile select pair.Value)
            .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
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
