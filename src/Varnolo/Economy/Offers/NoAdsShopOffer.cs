using System.Globalization;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Match.Session;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;

namespace Varnolo.Economy.Offers;

/// <summary>Sells the shop's offer to remove interstitial adverts for a number of days, if it's currently available to the player.</summary>
public sealed partial class NoAdsShopOffer() : BaseService(autoInitialize: true)
{
    [Injected] private partial ILiveOpsService LiveOpsService { get; }
    [Injected] private partial INoAdsConfigProvider NoAds { get; }
    [Injected] private partial InterstitialAdsBlockerControl Blocker { get; }
    [Injected] private partial BundleController BundleController { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    /// <summary>Returns the running offer, or null if there is none, the player has already bought it, or the store is unavailable.</summary>
    public (NoAdsOfferData Offer, LiveEventEndDate Event)? Find()
    {
        if (!Purchases.SellsForMoney || Blocker.AreAdvertsBlocked) return null;
        if (LiveOpsService.FindRunningEvent(LiveEventType.NoAds) is not { } liveEvent) return null;
        return NoAds.GetNoAdsOfferData(liveEvent.VariantID!, out var offer) ? (offer, liveEvent) : null;
    }

    /// <summary>Buys the offer in the shop, and reports the payment and the items. Returns whether adverts have been removed.</summary>
    public async Task<bool> BuyInShop(NoAdsOfferData offer)
    {
        var purchase = await Buy(offer, "interstitial_ads_blocker_offer_store");
        if (!purchase.IsComplete) return false;
        // In the reports, the items come from the popup, even if they were bought in the shop.
        TrackingManager.LogEarnings(
            source: "interstitial_ads_blocker_offer_popup",
            rewardClass: "iap",
            // Part of the event's name in the reports, not the boosts that the table offers now.
            classAdditional: string.Create(CultureInfo.InvariantCulture, $"noads_{offer.NoAdsDurationDays}_days, backone, swap, incinerate"),
            rewardType: "NoAdsOfferConfig");
        return true;
    }

    /// <summary>Buys the offer and reports the payment. The caller reports the items.</summary>
    /// <param name="source">Where in the game the player buys it, for reports.</param>
    /// <param name="offerName">See <see cref="StagixIAPPaymentData.OfferName"/>.</param>
    public async Task<PurchaseResult> Buy(NoAdsOfferData offer, string source, string? offerName = null)
    {
        var rewards = BundleController.GetBundleRewardData(offer.OfferItemsData);
        rewards.RewardItems.Add(new(RewardItemType.NoAds, RewardItemType.NoAds, offer.NoAdsDurationDays, "legendary"));
        var payment = Purchases.ForMoney(offer.PriceData.Sku, ProductType.InterstitialAdsBlocker, offer.VariantID, source) with { OfferName = offerName };
        var result = await Purchases.Buy(payment, rewards);
        if (result.IsComplete)
        {
            // These are fixed names in the reports, wherever the player bought the offer.
            TrackingManager.LogPurchases(
                source: "InterstitialAdsBlockerControl",
                rewardClass: "IAP",
                classAdditional: "saga_map",
                rewardType: "no ads data in interstitial config");
        }
        return result;
    }

    protected override Task OnInitialize() => Task.WhenAll(LiveOpsService.Initialize(), BundleController.Initialize(), Purchases.Initialize());
}
