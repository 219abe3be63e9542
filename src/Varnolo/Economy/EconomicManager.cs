/*
 * Builds a wallet from the currencies among the loaded assets and then, without holding up
 * ResolveDependencies, waits in Connect for the player's profile and makes it the wallet's source.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy;

/// <summary>Gives older screens access to the wallet.</summary>
public sealed class EconomicManager : Manager<EconomicManager>
{
    public Wallet Wallet { get; private set; } = null!;

    public override void Initialize() => Instance = this;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        // Reads the load task's result without awaiting it, so the assets must have finished
        // loading by now.
        var assets = dependencyResolver.GetDependency<IResourceLoadTask<AssetRepository>>().Resource!;
        Wallet = new(
            assets.AssetMap.Values.OfType<Currency>(), dependencyResolver.GetDependency<IWalletDataProvider>(), dependencyResolver.GetDependency<ILives>());
        // Not awaited: a failed profile load is only logged, and Wallet then exists without this
        // source.
        Connect(dependencyResolver.GetDependency<PlayerProfileLoader>()).LogFailure("[EconomicManager] Could not connect the wallet to the player");
    }

    private async Task Connect(PlayerProfileLoader profileLoader) => Wallet.SetSource(await profileLoader.Initialize());
}
