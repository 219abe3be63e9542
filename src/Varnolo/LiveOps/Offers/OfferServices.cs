using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Match.Session;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;

namespace Varnolo.LiveOps.Offers;

/// <summary>Sells starter packs.</summary>
public sealed partial class StarterPackService() : BaseService(autoInitialize: true)
{
    [Injected] private partial IStarterPackConfigProvider Offers { get; }
    [Injected] private partial OfferSessions Sessions { get; }
    [Injected] private partial BundleController Bundles { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }

    /// <summary>Gets the offer to show now, with its prices if it's sold for money, and reports that it's shown.</summary>
    public bool TryGetStarterPackData(out StarterPackOfferData offer, out OfferViewPriceData prices, [NotNullWhen(true)] out OfferSession? session)
    {
        offer = new();
        prices = default;
        session = Purchases.SellsForMoney ? Sessions.Open(LiveEventType.StarterPack) : null;
        if (session == null || !Offers.GetStarterPackOfferData(session.VariantID, out offer)) return false;
        prices = Sessions.GetPrices(offer.PriceData);
        Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData, isForced: session.IsFirst);
        return true;
    }

    /// <summary>Sells the offer. Returns whether the player has received it.</summary>
    public async Task<bool> OnBuy(StarterPackOfferData offer)
    {
        const string Source = "starter_pack_popup";
        var payment = Purchases.ForMoney(offer.PriceData.Sku, ProductType.StarterPackOffer, offer.VariantID, Source);
        var result = await Purchases.Buy(payment, Bundles.GetBundleRewardData(offer.OfferItemsData));
        if (result.IsComplete) Sessions.LogPurchasedItems(result.Rewards, Source, "StarterPackOfferConfigData");
        return result.IsComplete;
    }

    protected override Task OnInitialize() => Task.WhenAll(Offers.Initialize(), Bundles.Initialize(), Purchases.Initialize());
}

/// <summary>Sells ad-free days in a popup on the map. The shop sells them too.</summary>
public sealed partial class NoAdsService() : BaseService(autoInitialize: true)
{
    [Injected] private partial INoAdsConfigProvider Offers { get; }
    [Injected] private partial OfferSessions Sessions { get; }
    [Injected] private partial NoAdsShopOffer Shop { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }

    /// <summary>Gets the offer to show now, with its prices if it's sold for money, and reports that it's shown.</summary>
    public bool TryGetNoAdsData(out NoAdsOfferData offer, out OfferViewPriceData prices, [NotNullWhen(true)] out OfferSession? session)
    {
        offer = new();
        prices = default;
        session = Purchases.SellsForMoney ? Sessions.Open(LiveEventType.NoAds) : null;
        if (session == null || !Offers.GetNoAdsOfferData(session.VariantID, out offer)) return false;
        prices = Sessions.GetPrices(offer.PriceData);
        Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData, isForced: session.IsFirst);
        return true;
    }

    /// <inheritdoc cref="StarterPackService.OnBuy"/>
    public async Task<bool> OnBuy(NoAdsOfferData offer)
    {
        const string Source = "noAds_popup";
        var result = await Shop.Buy(offer, Source);
        if (result.IsComplete) Sessions.LogPurchasedItems(result.Rewards, Source, "NoAdsOfferConfig");
        return result.IsComplete;
    }

    protected override Task OnInitialize() => Task.WhenAll(Offers.Initialize(), Shop.Initialize());
}

/// <summary>Grants infinite lives in return for an advert.</summary>
public sealed partial class InfiniteLivesService() : BaseService(autoInitialize: true)
{
    [Injected] private partial IInfiniteLivesConfigProvider Offers { get; }
    [Injected] private partial IInfiniteLivesManager Manager { get; }
    [Injected] private partial OfferSessions Sessions { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    private TimeSpan _lastGranted;

    /// <summary>Gets the offer to show now, and reports that it's shown.</summary>
    public bool TryGetInfiniteLivesData(out InfiniteLivesOfferData offer, [NotNullWhen(true)] out OfferSession? session)
    {
        offer = new();
        session = Sessions.Open(LiveEventType.InfiniteLives);
        if (session == null || !Offers.GetInfiniteLivesOfferData(session.VariantID, out offer)) return false;
        Sessions.ReportShown(session, offer, isForced: session.IsFirst);
        return true;
    }

    /// <summary>The duration that was last granted, to be shown to the player.</summary>
    public TimeSpan GetInfiniteLivesActiveDuration() => _lastGranted;

    /// <summary>Shows the advert. Returns whether lives are infinite now.</summary>
    public async Task<bool> OnWatchAdPressed(InfiniteLivesOfferData offer)
    {
        if (!await Manager.OnTappedWatchAd()) return false;
        _lastGranted = offer.Duration;
        Lives.ActivateInfiniteFor(offer.Duration);
        TrackingManager.LogPurchases(
            source: "InfiniteLivesManager", rewardClass: "ads", classAdditional: "from buying infinite lives offer",
            rewardType: "infinite lives config from events data");
        return true;
    }

    protected override Task OnInitialize() => Task.WhenAll(Offers.Initialize(), Manager.Initialize());
}
