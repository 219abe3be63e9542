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

        /// <summary>Reports the offer of infinite lives. It has no price, because the player watches an advertisement for it.</summary>
        public void LogInfiniteLivesOfferShown(bool isForced, string? sku) => tracking.Log(
            E.OfferShown,
            (P.OfferName, "infinite_lives"),
            (P.OfferCurrency, "RV"),
            (P.PricePoint, ParameterProducer.EmptyString),
            (P.Forced, isForced),
            (P.ProductID, sku));

        public void LogInterstitialNoAdsSpotAlertInteraction() => tracking.Log(E.SpecialEventOpen, (P.EventType, P.NoAdsEventType));

        public void StarTournamentAutoSurfaced() => tracking.LogAtAnyTime(E.StarTournamentLeaderboardOpen, (P.Source, "forced"));

        /// <summary>Does nothing. Only the rewards of milestones have a report.</summary>
        public void StarTournamentMilestoneCompleted(int totalStars) { }
    }
}
