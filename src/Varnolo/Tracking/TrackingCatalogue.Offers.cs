using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    extension(ITrackingManager tracking)
    {
        public void LogOfferShown(OfferReport offer) => tracking.Log(
            E.OfferShown,
            (P.OfferName, offer.Name),
            (P.AccessPoint, offer.AccessPoint),
            (P.UnlockCondition, offer.UnlockCondition),
            (P.OfferCurrency, offer.Currency),
            (P.PricePoint, offer.PricePoint),
            (P.Reward, offer.Rewards),
            (P.Forced, offer.IsForced),
            (P.ProductID, offer.ProductId));

        /// <summary>Reports the outcome of the offer to continue after a defeat.</summary>
        public void LogEndGameOfferSurface(string? offerName, string? conclusion, string? failedReason, int offerAttemptIndex, string? sku) =>
            tracking.Log(
                E.OfferShown,
                (P.OfferName, offerName),
                (P.Conclusion, conclusion),
                (P.FailReason, failedReason),
                (P.OfferAttemptIndex, offerAttemptIndex),
                (P.ProductID, sku));

        public void LogInfiniteLivesEventClick() => tracking.Log(E.SpecialEventClick, (P.EventType, "infinite_lives"));

        public void StarTournamentOpened() => tracking.LogAtAnyTime(E.StarTournamentLeaderboardOpen, (P.Source, "access_point"));

        public void StarTournamentStarted() => tracking.LogAtAnyTime(E.StarTournamentUnlocked);

        public void StarTournamentCompleted(int finalScore, int position) =>
            tracking.LogAtAnyTime(E.StarTournamentLeaderboardFinish, (P.LeaderboardPosition, position), (P.StarsCollected, finalScore));

        /// <param name="rewardItems">Each in the form "type subtype amount".</param>
        public void StarTournamentLeaderboardRewardReceived(string? chestId, IEnumerable<string>? rewardItems) =>
            tracking.LogAtAnyTime(E.StarTournamentRewardCollected, [(P.RewardType, "eventFinish"), .. Rewards(Chest(chestId), rewardItems)]);

        public void StarTournamentMilestoneRewardReceived(string? chestId) =>
            tracking.LogAtAnyTime(E.StarTournamentRewardCollected, [(P.RewardType, "milestone"), .. Rewards(Chest(chestId), null)]);
    }

    /// <summary>Returns the rewards as numbered parameters, starting from 1. Chests come first.</summary>
    private static IEnumerable<AnalyticsParameter> Rewards(IEnumerable<string>? chestIds, IEnumerable<string>? rewardItems) =>
        (chestIds ?? []).Select(static id => $"chest_{id}")
            .Concat(rewardItems ?? [])
            .Select(static (reward, index) => (AnalyticsParameter)($"{P.RewardPrefix}{index + 1}", reward));

    private static string[] Chest(string? id) => string.IsNullOrEmpty(id) ? [] : [id];
}
