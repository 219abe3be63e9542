/*
 * Turns the currency prizes of opened chests into tracking events. OnInitialize subscribes to the
 * gacha manager, whose event then hands the chest type and the prizes to LogChestEconomyInflow.
 * Each tracking event combines one prize with the wallet balance and the game mode played last.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Chests;

/// <summary>Reports the gems and coins from chests.</summary>
internal sealed partial class ChestEconomyService() : BaseService(autoInitialize: true)
{
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial IPlayerStatsDataProvider PlayerStats { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    public void LogChestEconomyInflow(string chestType, IReadOnlyList<Prize> prizes)
    {
        if (prizes.Count == 0) Log.Info("[Chest Economy] no prizes to track");
        foreach (var prize in prizes)
        {
            if (prize is not { PrizeType: Prize.Type.Currency, WalletItem: { } item }) continue;
            var mode = PlayerStats.GetLastGameModePlayed();
            // For Saga this is a level, for other modes a count of games played.
            var gameNumber = mode == nameof(GameType.Saga) ? GameEvent.GetCurrentSagaLevel() : PlayerStats.GetGameTypeGamesPlayed(mode);
            // Built outside the lambdas, so that the balance is the one at this moment, even if
            // the event is created later.
            var data = new EconomyTrackingEventData(EconomyTrackingConstants.ChestPrefix + chestType, item.Amount, Wallet.GetAmount(item.Id), mode, gameNumber);
            // Any currency other than gems is reported as coins.
            if (item.Id == WalletConst.GemID) Tracking.Track(() => new GemsEarnEvent(data));
            else Tracking.Track(() => new CoinsEarnEvent(data));
        }
    }

    protected override Task OnInitialize()
    {
        GachaManager.OnChestOpenedComplete += LogChestEconomyInflow;
        return Task.CompletedTask;
    }
}
