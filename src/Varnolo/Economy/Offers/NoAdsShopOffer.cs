using System.Globalization;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.LiveOps.Events;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;

namespace Varnolo.Economy.Offers;

/// <summary>Sells days without adverts between matches, while the offer runs for this player.</summary>
public sealed class NoAdsShopOffer() : BaseService(autoInitialize: true)
{
    private ILiveOpsService _liveOps = null!;
    private INoAdsConfigProvider _offers = null!;
    private InterstitialAdsBlockerControl _blocker = null!;
    private BundleController _bundleController = null!;
    private PurchaseFlow _purchases = null!;
    private ITrackingManager _trackingManager = null!;

    /// <summary>Null for who has it already, or while nothing is sold for money.</summary>
    public NoAdsOfferData? Find(out LiveEventEndDate running)
    {
        running = default;
        return _purchases.SellsForMoney && !_blocker.HasPurchasedOffer && _liveOps.GetVariantForLiveEventTypeNoCoolDown(LiveEventType.NoAds, out running)
            && _offers.GetNoAdsOfferData(running.VariantID!, out var offer) ? offer : null;
    }

    /// <summary>Answers whether the player is rid of them.</summary>
    public async Task<bool> Buy(NoAdsOfferData offer)
    {
        var rewards = _bundleController.GetBundleRewardData(offer.OfferItemsData);
        rewards.RewardItems.Add(new(RewardItemType.NoAds, RewardItemType.NoAds, offer.NoAdsDurationDays, "legendary"));
        var payment = _purchases.ForMoney(offer.PriceData.Sku, ProductType.InterstitialAdsBlocker, offer.VariantID, "interstitial_ads_blocker_offer_store");
        if (!(await _purchases.Buy(payment, rewards)).IsComplete) return false;
        _trackingManager.LogPurchases("InterstitialAdsBlockerControl", "IAP", "saga_map", "no ads data in interstitial config");
        _trackingManager.LogEarnings(
            "interstitial_ads_blocker_offer_popup", "iap", string.Create(CultureInfo.InvariantCulture, $"noads_{offer.NoAdsDurationDays}_days, backone, swap, incinerate"), "NoAdsOfferConfig");
        return true;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _liveOps);
        dependencyResolver.Inject(out _offers);
        dependencyResolver.Inject(out _blocker);
        dependencyResolver.Inject(out _bundleController);
        dependencyResolver.Inject(out _purchases);
        dependencyResolver.Inject(out _trackingManager);
    }

    protected override Task OnInitialize() => Task.WhenAll(_liveOps.Initialize(), _bundleController.Initialize(), _purchases.Initialize());
}
