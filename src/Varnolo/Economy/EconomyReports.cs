using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy;

/// <summary>Tells how gems and coins come and go, and after which game.</summary>
public sealed class EconomyReports() : BaseService(autoInitialize: false)
{
    private const string Saga = "Saga";

    private VarnoloTrackingServiceManager _trackingService = null!;
    private IWalletDataProvider _walletDataProvider = null!;
    private IPlayerStatsDataProvider _playerStats = null!;
    private ISaveGame _saveGame = null!;

    /// <param name="source">In the words of <see cref="EconomyTrackingConstants"/>.</param>
    public void GemsEarned(string source, int amount) => _trackingService.Track(() => new GemsEarnEvent(Describe(source, amount, WalletConst.GemID)));

    public void GemsSpent(string source, int amount) => _trackingService.Track(() => new GemsSpendEvent(Describe(source, -amount, WalletConst.GemID)));

    public void CoinsSpent(string source, int amount) => _trackingService.Track(() => new CoinsSpendEvent(Describe(source, -amount, WalletConst.CoinID)));

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _trackingService);
        dependencyResolver.Inject(out _walletDataProvider);
        dependencyResolver.Inject(out _playerStats);
        dependencyResolver.Inject(out _saveGame);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private EconomyTrackingEventData Describe(string source, int change, string currency)
    {
        var mode = _playerStats.GetLastGameModePlayed();
        return new(source, change, _walletDataProvider.GetAmount(currency), mode, mode == Saga ? _saveGame.NextLevel - 1 : _playerStats.GetGameTypeGamesPlayed(mode));
    }
}
