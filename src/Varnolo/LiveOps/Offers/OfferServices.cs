/*
 * Runs the popups of three offers: starter packs and ad-free days for money, and infinite lives
 * for an advert. Open gets a session from OfferSessions, uses the session's variant to find the
 * offer's data, reports the display and returns both to the caller. The caller then passes the
 * offer back to Buy or WatchAdvert, because the services don't remember it. OfferSessions.Close
 * takes the session when the display ends.
 */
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

    /// <summary>Starts displaying the current offer, and reports that. Returns null if there is none.</summary>
    public (StarterPackOfferData Offer, OfferViewPriceData Prices, OfferSession Session)? Open()
    {
        // The order matters: Sessions.Open records the variant's first display, so it must not run
        // when nothing can be sold for money.
        if (!Purchases.SellsForMoney || Sessions.Open(LiveEventType.StarterPack) is not { } session) return null;
        if (!Offers.GetStarterPackOfferData(session.VariantID, out var offer)) return null;
        var prices = Sessions.GetPrices(offer.PriceData);
        // Whether this counts as the first display was decided when the session was opened, so the
        // report must use that same session.
        Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData);
        return (offer, prices, session);
    }

    /// <summary>Sells the offer. Returns whether the player has received it.</summary>
    public async Task<bool> Buy(StarterPackOfferData offer)
    {
        const string Source = "starter_pack_popup";
        var payment = Purchases.ForMoney(offer.PriceData.Sku, ProductType.StarterPackOffer, offer.VariantID, Source) with { OfferName = "starter_pack" };
        var result = await Purchases.Buy(payment, Bundles.GetBundleRewardData(offer.OfferItemsData));
        // Reports what was received, and only for a complete purchase. For 50 gems and one other
        // item, the 50 gems are logged as earned under the popup's name, and the other item's id
        // goes into the summary entry.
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
    /// <summary>
    /// Only tells whether offers can be sold for money. The purchase itself goes through Shop.
    /// </summary>
    [Injected] private partial PurchaseFlow Purchases { get; }

    /// <inheritdoc cref="StarterPackService.Open"/>
    public (NoAdsOfferData Offer, OfferViewPriceData Prices, OfferSession Session)? Open()
    {
        if (!Purchases.SellsForMoney || Sessions.Open(LiveEventType.NoAds) is not { } session) return null;
        if (!Offers.GetNoAdsOfferData(session.VariantID, out var offer)) return null;
        var prices = Sessions.GetPrices(offer.PriceData);
        Sessions.ReportShown(session, offer.PriceData, offer.OfferItemsData);
        return (offer, prices, session);
    }

    /// <inheritdoc cref="StarterPackService.Buy"/>
    public async Task<bool> Buy(NoAdsOfferData offer)
    {
        const string Source = "noAds_popup";
        // The same source goes to the shop and to the item report below, so both name this popup.
        var result = await Shop.Buy(offer, Source, offerName: "no_ads");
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

    /// <summary>The duration that was last granted, to be shown to the player.</summary>
    public TimeSpan LastGranted { get; private set; }

    /// <inheritdoc cref="StarterPackService.Open"/>
    public (InfiniteLivesOfferData Offer, OfferSession Session)? Open()
    {
        // Paid for with an advert, so unlike the other offers it doesn't depend on sales for
        // money.
        if (Sessions.Open(LiveEventType.InfiniteLives) is not { } session) return null;
        if (!Offers.GetInfiniteLivesOfferData(session.VariantID, out var offer)) return null;
        Sessions.ReportShown(session, offer);
        return (offer, session);
    }

    /// <summary>Shows the advert. Returns whether lives are infinite now.</summary>
    public async Task<bool> WatchAdvert(InfiniteLivesOfferData offer)
    {
        // False if the advert wasn't completed, and also at once if another is still running. A
        // second tap during an advert therefore grants nothing extra.
        if (!await Manager.OnTappedWatchAd()) return false;
        // Set only after a completed advert, so a failed attempt leaves the previous value. An
        // offer of 30 minutes gives 00:30:00 here and for the lives below.
        LastGranted = offer.Duration;
        Lives.ActivateInfiniteFor(offer.Duration);
        TrackingManager.LogPurchases(
            source: "InfiniteLivesManager", rewardClass: "ads", classAdditional: "from buying infinite lives offer",
            rewardType: "infinite lives config from events data");
        return true;
    }

    /// <summary>
    /// Completes when both have finished, and fails if either does.
    /// </summary>
    protected override Task OnInitialize() => Task.WhenAll(Offers.Initialize(), Manager.Initialize());
}
