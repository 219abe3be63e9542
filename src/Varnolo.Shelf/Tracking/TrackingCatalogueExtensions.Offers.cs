using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>Members of <see cref="TrackingCatalogue"/> that the game doesn't use.</summary>
internal static partial class TrackingCatalogueExtensions
{
    extension(ITrackingManager tracking)
    {
        /// <summary>Reports an offer without its price and product.</summary>
        public void LogOfferDisplayData(OfferReport offer) => tracking.Log(
            E.OfferDisplayData,
            (P.OfferName, offer.Name),
            (P.AccessPoint, offer.AccessPoint),
            (P.UnlockCondition, offer.UnlockCondition),
            (P.OfferCurrency, offer.Currency),
            (P.Reward, offer.Rewards),
            (P.Forced, offer.IsForced));

        public void LogInfiniteLivesOfferShown(bool isForced, string? sku) => tracking.Log(
            E.OfferShown,
            (P.OfferName, "infinite_lives"),
            (P.OfferCurrency, "RV"),
            (P.PricePoint, "null"),
            (P.Forced, isForced),
            (P.ProductID, sku));

        public void LogInterstitialNoAdsSpotAlertInteraction() => tracking.Log(E.SpecialEventOpen, (P.EventType, P.NoAdsEventType));

        public void StarTournamentAutoSurfaced() => tracking.LogAtAnyTime(E.StarTournamentLeaderboardOpen, (P.Source, "forced"));

        /// <summary>Does nothing, because only the rewards for milestones are reported.</summary>
        public void StarTournamentMilestoneCompleted(int totalStars) { }
    }
}
