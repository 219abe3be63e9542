using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Gives a new player the currencies that every wallet has, before the first load.</summary>
public interface INewUserWallet : IService
{
    void InitializeNewUserWallet();
}

/// <summary>
/// Waits for all providers and then loads them. Whoever needs the player's state awaits this service.
/// </summary>
public sealed partial class GameStateServiceInitializer(TimeSpan? patience = null) : BaseService(autoInitialize: true)
{
    /// <summary>A provider that waits for this load, be it through others, would wait for ever.</summary>
    private readonly TimeSpan _patience = patience ?? TimeSpan.FromSeconds(10);

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial INewUserWallet? NewUserWallet { get; }

    protected override async Task OnInitialize()
    {
        Log.Info("[GameStateServiceInitializer] On Init");
        // A provider that asks for this very load while it initialises must find a task to wait for.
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

    /// <summary>One that fails or waits too long for others is left behind; if it comes later, it is loaded then.</summary>
    private async Task AwaitProviders()
    {
        var providers = Saves.ExpectedProviders.ToDictionary(static provider => provider, static provider => provider.Initialize());
        // Reading a file waits for no load, however slow the disk is; and who came without the player's way would have him begin anew.
        await Task.WhenAll(from pair in providers where pair.Key is IOwnFile select pair.Value)
            .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        try
        {
            await Task.WhenAll(providers.Values).WaitAsync(_patience, GameClock.Instance);
        }
        catch (Exception exception)
        {
            var missing = providers.Where(static pair => !pair.Value.IsCompletedSuccessfully).Select(static pair => pair.Key.GetType().Name);
            Log.Exception(exception, $"[GameStateServiceInitializer] The load goes on without {string.Join(", ", missing)}");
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
