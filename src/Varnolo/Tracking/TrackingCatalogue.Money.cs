using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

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
            tracking.LogTrade(E.RewardEarn, source, rewardClass, classAdditional, rewardType);

        /// <summary>Reports that the player has spent money or a currency. The parameters are the same as for earnings.</summary>
        public void LogPurchases(string? source, string? rewardClass, string? classAdditional, string? rewardType) =>
            tracking.LogTrade(E.CurrencySpend, source, rewardClass, classAdditional, rewardType);

        public void LogPurchaseInitiated(PurchaseReport purchase) => tracking.Log(E.PurchaseInitiate, Parameters(purchase));

        public void LogPurchaseSuccessful(PurchaseReport purchase)
        {
            if (!tracking.IsValid) return;
            tracking.SetUserProperty("mon_payer_if", "payer");
            tracking.Log(E.PurchaseComplete, [.. Parameters(purchase), (P.Status, "success"), (P.FailedReason, null as string)]);
            if (tracking.Player.CompletedPurchases == 2) tracking.LogSingularEvent(E.Purchased2ndTime);
            if (tracking.Player.CompletedPurchases == 1) tracking.LogSingularEvent(E.Purchased1stTime);
            if (purchase.Source == "Piggy Bank") tracking.LogSingularEvent(E.PurchasedPiggyOffer);
            if (purchase.Source == "interstitial_ads_blocker_offer_popup") tracking.LogSingularEvent(E.PurchasedNoAdsOffer);
        }

        public void LogPurchaseFailed(PurchaseReport purchase, string? failureReason) =>
            tracking.Log(E.PurchaseComplete, [.. Parameters(purchase), (P.Status, "failed"), (P.FailedReason, failureReason)]);

        public void LogSkinRewardCollect() => tracking.Log(E.ProSkinRewardCollected);

        /// <summary>Reports the start of an advert. <see cref="ITrackingManager.AdReceiver"/> must be notified of its outcome.</summary>
        /// <param name="adType">"interstitial" or "RV".</param>
        public void LogAdStarted(string adType, string adLocation, int? multiplierAmount = null)
        {
            if (!tracking.IsValid) return;
            tracking.Log(E.MonetizationAdStart, Advert(adType, adLocation, hasMultiplier: multiplierAmount != null, multiplierAmount ?? 0));
            tracking.LogSingularEvent(E.AdImpression);
            tracking.AdReceiver.Remember(adType, adLocation, multiplierAmount);
        }

        public void LogAdCompleted(string? adType, string? adLocation, bool hasMultiplier, int multiplierAmount) =>
            tracking.Log(E.MonetizationAdCompleted, Advert(adType, adLocation, hasMultiplier, multiplierAmount));

        public void LogAdClosed(string? adType, string? adLocation, bool hasMultiplier, int multiplierAmount) =>
            tracking.Log(E.MonetizationAdClosed, Advert(adType, adLocation, hasMultiplier, multiplierAmount));

        /// <summary>Reports the revenue from an advert to both the attribution service and the analytics service.</summary>
        public void OnAdRevenuePaidEvent(AdRevenue revenue)
        {
            tracking.LogSingularAdRevenue(revenue);
            tracking.LogAdRevenuePaidEvent(revenue);
        }

        public void LogAdRevenuePaidEvent(AdRevenue revenue) => tracking.Log(E.AdImpression,
            (P.AdPlatform, AdRevenue.AdPlatform),
            (P.AdSource, revenue.NetworkName),
            (P.AdUnitName, revenue.AdUnitId),
            (P.AdFormat, revenue.AdFormat),
            (P.AdRevenue, revenue.Revenue),
            (P.Currency, AdRevenue.Currency),
            (P.NetworkPlacement, revenue.NetworkPlacement),
            (P.DeviceType, AdRevenue.DeviceType),
            (P.Platform, AdRevenue.Platform),
            (P.Ecpm, revenue.Ecpm));

        private void LogTrade(string eventName, string? source, string? rewardClass, string? classAdditional, string? rewardType) => tracking.LogInteraction(
            eventName, (P.Source, source), (P.RewardClass, rewardClass), (P.RewardClassAdditional, classAdditional), (P.ConfigType, rewardType));
    }

    private static AnalyticsParameter[] Advert(string? adType, string? adLocation, bool hasMultiplier, int multiplierAmount) =>
    [
        (P.AdType, adType),
        (P.AdId, 0),
        (P.AdLocation, adLocation),
        (P.AdMultiplierBool, hasMultiplier),
        (P.AdMultiplier, multiplierAmount),
    ];

    private static AnalyticsParameter[] Parameters(PurchaseReport purchase) =>
    [
        (P.Currency, purchase.Currency),
        (P.PricePoint, purchase.Price),
        (P.PricePointUSD, purchase.UsdPrice),
        (P.Source, purchase.Source),
        (P.ProductID, purchase.ProductId),
        (P.ProductName, purchase.ProductName),
    ];
}
