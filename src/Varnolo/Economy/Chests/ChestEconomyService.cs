using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Chests;

/// <summary>Reports the gems and coins that chests bring.</summary>
public sealed class ChestEconomyService() : BaseService(autoInitialize: true)
{
    private GachaManager _gachaManager = null!;
    private IWalletDataProvider _walletDataProvider = null!;
    private VarnoloTrackingServiceManager _trackingService = null!;
    private IPlayerStatsDataProvider _playerStats = null!;
    private GameEvent _gameEvent = null!;

    public void LogChestEconomyInflow(string chestType, IReadOnlyList<Prize> prizes)
    {
        if (prizes.Count == 0) Log.Info("[Chest Economy] no prizes to track");
        foreach (var prize in prizes)
        {
            if (prize is not { PrizeType: Prize.Type.Currency, WalletItem: { } item }) continue;
            var mode = _playerStats.GetLastGameModePlayed();
            var number = mode == nameof(GameType.Saga) ? _gameEvent.GetCurrentSagaLevel() : _playerStats.GetGameTypeGamesPlayed(mode);
            var data = new EconomyTrackingEventData($"chest_{chestType}", item.Amount, _walletDataProvider.GetAmount(item.Id), mode, number);
            if (item.Id == WalletConst.GemID) _trackingService.Track(() => new GemsEarnEvent(data));
            else _trackingService.Track(() => new CoinsEarnEvent(data));
        }
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _gachaManager);
        dependencyResolver.Inject(out _walletDataProvider);
        dependencyResolver.Inject(out _trackingService);
        dependencyResolver.Inject(out _playerStats);
        dependencyResolver.Inject(out _gameEvent);
    }

    protected override Task OnInitialize()
    {
        _gachaManager.OnChestOpenedComplete += LogChestEconomyInflow;
        return Task.CompletedTask;
    }
}
