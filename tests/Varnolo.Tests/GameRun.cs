using Gallery;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Tests;

/// <summary>One run of the whole game, up to where the player's data are loaded.</summary>
sealed class GameRun : IDisposable
{
    public GameRun(string? folder = null, bool isOffline = false)
    {
        Varnolo.Save.GameStateService.CloudPatience = TimeSpan.FromSeconds(20);
        Host = new(dataFolder: folder);
        RunningGame.StartServices(Host);
        Get<CloudConditions>().IsOffline = isOffline;
        // A circle of services that wait for each other would show here.
        Host.Run(Get<PlayerProfileLoader>().Initialize);
    }

    public HeadlessHost Host { get; }
    public PlayerState State => Get<PlayerState>();
    public SaveGameManager Save => Get<SaveGameManager>();
    public IWalletDataProvider Wallet => Get<IWalletDataProvider>();
    public PlayerProfile Player => Get<CharacterManager>().Player;

    /// <summary>For a service that a test makes by itself.</summary>
    public ServiceDependencyResolver Resolver => RunningGame.Services.Resolver;

    public T Get<T>() where T : class => RunningGame.Get<T>();

    /// <summary>Ends the run as the player would: with everything saved.</summary>
    public void Leave()
    {
        Host.Run(Get<IGameStateService>().SaveImmediate);
        Dispose();
    }

    public void Dispose() => Host.Dispose();
}
