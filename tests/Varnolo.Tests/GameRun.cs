using Gallery;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Tests;

/// <summary>Runs the complete game up to the point where the player's data is loaded.</summary>
sealed class GameRun : IDisposable
{
    /// <param name="folder">The folder with the player's files. Without one, nothing is kept after the run.</param>
    /// <param name="startsOffline">Whether the cloud can't be reached from the start, so that the player can't sign in until a test changes this.</param>
    public GameRun(string? folder = null, bool startsOffline = false)
    {
        Varnolo.Save.GameStateService.CloudTimeout = TimeSpan.FromSeconds(20);
        Host = new(dataFolder: folder);
        if (startsOffline) OwnCloud.Begin(folder, startsOffline: true);
        RunningGame.StartServices(Host);
        // A circular dependency between the services would hang here.
        Host.Run(Get<PlayerProfileLoader>().Initialize);
    }

    public HeadlessHost Host { get; }
    public PlayerState State => Get<PlayerState>();
    public SaveGameManager Save => Get<SaveGameManager>();
    public IWalletDataProvider Wallet => Get<IWalletDataProvider>();
    public PlayerProfile Player => Get<CharacterManager>().Player;
    public int Gems => Wallet.GetAmount(WalletConst.GemID);
    public int Coins => Wallet.GetAmount(WalletConst.CoinID);

    /// <summary>Resolves the dependencies of services that a test creates itself.</summary>
    public ServiceDependencyResolver Resolver => RunningGame.Services.Resolver;

    public T Get<T>() where T : class => RunningGame.Get<T>();

    /// <summary>Saves everything and waits until it is stored on this machine.</summary>
    public void SaveNow() => Host.Run(Get<IGameStateService>().SaveImmediate);

    /// <summary>Saves everything and ends the run, as if the player closed the game.</summary>
    public void Quit()
    {
        SaveNow();
        Dispose();
    }

    public void Dispose() => Host.Dispose();
}
