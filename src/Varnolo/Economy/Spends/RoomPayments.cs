/*
 * Takes payment for a game room, either in gems or with one advert. Gem payments go through the
 * purchase flow and are reported only once complete, while refunds add to the wallet directly,
 * without the flow or a report.
 */
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Match.Online;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Spends;

/// <inheritdoc cref="IRoomPayments"/>
internal sealed partial class RoomPayments() : BaseService(autoInitialize: false), IRoomPayments
{
    [Injected] private partial PurchaseFlow Purchases { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial EconomyReports Reports { get; }

    public async Task<bool> PayGems(int amount, Action paid)
    {
        // The player gets no items for the gems, only the room.
        var purchase = await Purchases.Buy(WalletPaymentData.Gems(amount), new RewardData(), granted: paid);
        // An incomplete purchase leaves before the report, so the statistics contain only gems
        // that were really spent.
        if (!purchase.IsComplete) return false;
        Reports.GemsSpent(EconomyTrackingConstants.GameRoomCreate, amount, PlayerStatsConstants.PwF);
        return true;
    }

    public void GiveBackGems(int amount) => Wallet.AddAmount(WalletConst.GemID, amount);

    /// <summary>
    /// Only a completed advert pays. A skipped, failed or unavailable one gives false.
    /// </summary>
    public async Task<bool> WatchAdvert() => await Ads.Show(AdManager.PlacementIDs.RewardedCreateRoom) == AdOutcome.Completed;

    protected override Task OnInitialize() => Task.CompletedTask;
}
