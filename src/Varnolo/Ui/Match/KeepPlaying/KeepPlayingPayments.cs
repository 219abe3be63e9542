using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Spends;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>Lets players pay for continuing a lost round, with gems or by watching an advert.</summary>
internal sealed partial class KeepPlayingPayments() : BaseService(autoInitialize: false)
{
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PaymentManager PaymentManager { get; }
    [Injected] private partial IInGameSpendService Spends { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial EconomyReports Reports { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    /// <summary>Returns how long the player must wait before they can pay.</summary>
    public TimeSpan GetPause(KeepPlayingOffer offer) =>
        offer.Spend.Method == InGameSpendMethod.Ad ? Ads.GetPause(GetPlacement(offer)) : TimeSpan.Zero;

    /// <summary>Returns the price of an offer that isn't free.</summary>
    public InGameSpend GetPrice(PopulatedOfferData offer)
    {
        if (offer.PaymentMethod != InGameSpendMethod.Currency)
            return new InGameSpend { Method = offer.PaymentMethod, AdAmount = 1, AdTracker = KeepPlayingService.OfferName };
        var currencyId = WalletConst.ConvertToWalletConst(offer.Price.CurrencyId ?? WalletConst.GemID);
        // The asset for gems has a different name.
        var assetName = currencyId == WalletConst.GemID ? "jewel" : currencyId;
        var currency = Assets.Resource!.GetStageasset<Currency>(assetName)!;
        return InGameSpend.Of(currency.OfAmount(offer.Price.Amount));
    }

    /// <summary>Takes the price and grants the boost.</summary>
    /// <param name="isOpen">Whether the player can still accept the offer. They can't if the match ends while the game is connecting.</param>
    public async Task<InGameSpendResult> Pay(KeepPlayingOffer offer, Func<bool> isOpen)
    {
        var method = offer.Spend.Method;
        if (method != InGameSpendMethod.Free && !await PaymentManager.TryConnect())
            return new InGameSpendResult(method, Success: false, Failure: "[KeepPlayingService] Not online, cannot purchase Keep Playing");
        if (!isOpen()) return new InGameSpendResult(method, Success: false, Failure: "[KeepPlayingService] The match has ended");
        var result = await Spends.Spend(offer.Spend, GetPlacement(offer), DescribePurchase(offer));
        if (result.Success) ReportSpending(offer.Spend);
        return result;
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private static string GetPlacement(KeepPlayingOffer offer) =>
        offer.Boost == null ? AdManager.PlacementIDs.RewardedEndGameRevival : AdManager.PlacementIDs.RewardedEndGameRevivalBoosters;

    /// <summary>Returns what the player buys: the boost, if there is one, and the continued match.</summary>
    private static List<RewardItem> DescribePurchase(KeepPlayingOffer offer)
    {
        List<RewardItem> items = [];
        if (offer.Boost != null) items.Add(new RewardItem(RewardItemType.Boost, offer.Boost.Ware.ID, offer.BoostAmount, rarity: "legendary"));
        // The match is only an entry in the records of purchases. Its amount there is the number of other items.
        items.Add(new RewardItem(RewardItemType.EndGameOffer, id: RewardItemType.EndGameOffer, amount: items.Count, rarity: "uncommon"));
        return items;
    }

    private void ReportSpending(InGameSpend spend)
    {
        switch (spend.Method)
        {
            case InGameSpendMethod.Currency:
                var price = spend.CurrencyAmount;
                var currency = WalletConst.ConvertToWalletConst(price.Currency!.ID);
                if (currency == WalletConst.GemID) Reports.GemsSpent(EconomyTrackingConstants.GameKeepPlaying, price.IntValue);
                TrackingManager.LogPurchases("KeepPlayingPopup", currency, "to continue playing match after loss in main saga", "EndGameOfferConfig");
                TrackingManager.TrackKeepPlayingUsingGems();
                break;
            case InGameSpendMethod.Ad:
                TrackingManager.TrackKeepPlayingUsingRV();
                break;
        }
    }
}
