/*
 * Reports what the player earns, spends and buys, and the adverts that bring in money. Purchases
 * and adverts each have a helper that builds the parameters their events share, so that the stages
 * of one purchase or advert can be compared. Analytics events go through Log or LogInteraction,
 * while selected ones also go to the attribution service. An advert must begin with LogAdStarted,
 * which hands its details to AdReceiver, since the reports of its outcome need them again.
 */
using Event = Varnolo.Tracking.Constants.Events;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    extension(ITrackingManager tracking)
    {
        /// <summary>Reports that the player has earned something.</summary>
        /// <param name="source">Where it was earned.</param>
        /// <param name="rewardClass">How it was paid for, such as "iap" for real money.</param>
        /// <param name="classAdditional">Details of the class, such as the IDs of the items that were bought.</param>
        /// <param name="rewardType">The table that defines the reward.</param>
        public void LogEarnings(string? source, string? rewardClass, string? classAdditional, string? rewardType) =>
            tracking.LogTrade(Event.RewardEarn, source, rewardClass, classAdditional, rewardType);

        /// <summary>Reports that the player has spent money or a currency. The parameters are the same as for earnings.</summary>
        public void LogPurchases(string? source, string? rewardClass, string? classAdditional, string? rewardType) =>
            tracking.LogTrade(Event.CurrencySpend, source, rewardClass, classAdditional, rewardType);

        // Sends the shared purchase parameters alone, since there is no status or failure reason
        // to add yet.
        public void LogPurchaseInitiated(PurchaseReport purchase) => tracking.Log(Event.PurchaseInitiate, Parameters(purchase));

        // Call this after the purchase has been added to the player's CompletedPurchases, because
        // the checks for the first and second purchase compare against a total that includes it.
        public void LogPurchaseSuccessful(PurchaseReport purchase)
        {
            // Covers the whole method, so that the payer property and the attribution events
            // aren't sent when the analytics event can't be.
            if (!tracking.IsValid) return;
            tracking.SetUserProperty("mon_payer_if", "payer");
            // The failure reason is sent as null to keep the same keys as a failed purchase. A
            // bare null would leave the tuple without a type, hence the cast.
            tracking.Log(Event.PurchaseComplete, [.. Parameters(purchase), (Parameter.Status, "success"), (Parameter.FailedReason, null as string)]);
            // Exact comparisons make each of these a single milestone: a total of 3 sends neither.
            if (tracking.Player.CompletedPurchases == 2) tracking.LogSingularEvent(Event.Purchased2ndTime);
            if (tracking.Player.CompletedPurchases == 1) tracking.LogSingularEvent(Event.Purchased1stTime);
            // Independent of the purchase count, so a first purchase from "Piggy Bank" sends two
            // attribution events. The sources are matched exactly, including case, so renaming one
            // at the caller stops its event.
            if (purchase.Source == "Piggy Bank") tracking.LogSingularEvent(Event.PurchasedPiggyOffer);
            if (purchase.Source is "interstitial_ads_blocker_offer_popup" or "interstitial_ads_blocker_offer_store" or "noAds_popup")
                tracking.LogSingularEvent(Event.PurchasedNoAdsOffer);
        }

        // Shares its event name with successful purchases, so only the status tells them apart.
        // The payer property and the attribution service are left alone.
        public void LogPurchaseFailed(PurchaseReport purchase, string? failureReason) =>
            tracking.Log(Event.PurchaseComplete, [.. Parameters(purchase), (Parameter.Status, "failed"), (Parameter.FailedReason, failureReason)]);

        public void LogSkinRewardCollect() => tracking.Log(Event.ProSkinRewardCollected);

        /// <summary>Reports the start of an advert. <see cref="ITrackingManager.AdReceiver"/> must be notified of its outcome.</summary>
        /// <param name="adType">"interstitial" or "RV".</param>
        public void LogAdStarted(string adType, string adLocation, int? multiplierAmount = null)
        {
            // Leaves AdReceiver untouched as well, so an advert that wasn't reported as started
            // isn't remembered.
            if (!tracking.IsValid) return;
            // A missing multiplier becomes false and 0, whereas a multiplier of 2 becomes true and
            // 2. The flag keeps "none" distinct from a real 0.
            tracking.Log(Event.MonetizationAdStart, Advert(adType, adLocation, hasMultiplier: multiplierAmount != null, multiplierAmount ?? 0));
            tracking.LogSingularEvent(Event.AdImpression);
            // Keeps the type, location and multiplier, which LogAdCompleted and LogAdClosed take
            // again when the advert ends.
            tracking.AdReceiver.Remember(adType, adLocation, multiplierAmount);
        }

        public void LogAdCompleted(string? adType, string? adLocation, bool hasMultiplier, int multiplierAmount) =>
            tracking.Log(Event.MonetizationAdCompleted, Advert(adType, adLocation, hasMultiplier, multiplierAmount));

        public void LogAdClosed(string? adType, string? adLocation, bool hasMultiplier, int multiplierAmount) =>
            tracking.Log(Event.MonetizationAdClosed, Advert(adType, adLocation, hasMultiplier, multiplierAmount));

        /// <summary>Reports the revenue from an advert to both the attribution service and the analytics service.</summary>
        public void OnAdRevenuePaidEvent(AdRevenue revenue)
        {
            tracking.LogSingularAdRevenue(revenue);
            tracking.LogAdRevenuePaidEvent(revenue);
        }

        // Uses the event name that LogAdStarted sends to the attribution service, but here it goes
        // to analytics together with the amount.
        public void LogAdRevenuePaidEvent(AdRevenue revenue) => tracking.Log(Event.AdImpression,
            (Parameter.AdPlatform, AdRevenue.AdPlatform),
            (Parameter.AdSource, revenue.NetworkName),
            (Parameter.AdUnitName, revenue.AdUnitId),
            (Parameter.AdFormat, revenue.AdFormat),
            (Parameter.AdRevenue, revenue.Revenue),
            (Parameter.Currency, AdRevenue.Currency),
            (Parameter.NetworkPlacement, revenue.NetworkPlacement),
            (Parameter.DeviceType, AdRevenue.DeviceType),
            (Parameter.Platform, AdRevenue.Platform),
            (Parameter.Ecpm, revenue.Ecpm));

        // Goes through LogInteraction, so the start of the session is reported before the trade if
        // it hasn't been yet.
        private void LogTrade(string eventName, string? source, string? rewardClass, string? classAdditional, string? rewardType) => tracking.LogInteraction(
            eventName,
            (Parameter.Source, source),
            (Parameter.RewardClass, rewardClass),
            (Parameter.RewardClassAdditional, classAdditional),
            (Parameter.ConfigType, rewardType));
    }

    /// <summary>
    /// Gives the start, completion and closing of an advert the same keys in the same order. A key
    /// added here appears in all three events.
    /// </summary>
    private static AnalyticsParameter[] Advert(string? adType, string? adLocation, bool hasMultiplier, int multiplierAmount) =>
    [
        (Parameter.AdType, adType),
        (Parameter.AdId, 0),
        (Parameter.AdLocation, adLocation),
        (Parameter.AdMultiplierBool, hasMultiplier),
        (Parameter.AdMultiplier, multiplierAmount),
    ];

    /// <summary>
    /// Returns a new array, to which the reports of success and failure append their status and
    /// reason. PricePoint is a number in the player's currency here, whereas LogOfferShown sends
    /// text under that key.
    /// </summary>
    private static AnalyticsParameter[] Parameters(PurchaseReport purchase) =>
    [
        (Parameter.Currency, purchase.Currency),
        (Parameter.PricePoint, purchase.Price),
        (Parameter.PricePointUSD, purchase.UsdPrice),
        (Parameter.Source, purchase.Source),
        (Parameter.ProductID, purchase.ProductId),
        (Parameter.ProductName, purchase.ProductName),
    ];
}
