/*
 * Reports offers shown to the player and the stages of the star tournament. Offers go through Log
 * and tournament events through LogAtAnyTime. Both tournament reward methods build their numbered
 * parameters with Rewards, which the win-streak events use too.
 */
using Event = Varnolo.Tracking.Constants.Events;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    extension(ITrackingManager tracking)
    {
        // LogEndGameOfferSurface and LogStreakFusionOfferShown send this event name too, with
        // other parameters, so the name alone doesn't identify the kind of offer. IsForced isn't a
        // required property, so a caller that leaves it out reports false.
        public void LogOfferShown(OfferReport offer) => tracking.Log(
            Event.OfferShown,
            (Parameter.OfferName, offer.Name),
            (Parameter.AccessPoint, offer.AccessPoint),
            (Parameter.UnlockCondition, offer.UnlockCondition),
            (Parameter.OfferCurrency, offer.Currency),
            (Parameter.PricePoint, offer.PricePoint),
            (Parameter.Reward, offer.Rewards),
            (Parameter.Forced, offer.IsForced),
            (Parameter.ProductID, offer.ProductId));

        /// <summary>Reports the outcome of the offer to continue after a defeat.</summary>
        public void LogEndGameOfferSurface(string? offerName, string? conclusion, string? failedReason, int offerAttemptIndex, string? sku) =>
            tracking.Log(
                Event.OfferShown,
                (Parameter.OfferName, offerName),
                (Parameter.Conclusion, conclusion),
                (Parameter.FailReason, failedReason),
                (Parameter.OfferAttemptIndex, offerAttemptIndex),
                (Parameter.ProductID, sku));

        public void LogInfiniteLivesEventClick() => tracking.Log(Event.SpecialEventOpen, (Parameter.EventType, "infinite_lives"));

        public void StarTournamentOpened() => tracking.LogAtAnyTime(Event.StarTournamentLeaderboardOpen, (Parameter.Source, "access_point"));

        public void StarTournamentStarted() => tracking.LogAtAnyTime(Event.StarTournamentUnlocked);

        // Both arguments are integers, so swapping score and position would still compile. The
        // event lists them in the opposite order.
        public void StarTournamentCompleted(int finalScore, int position) =>
            tracking.LogAtAnyTime(Event.StarTournamentLeaderboardFinish, (Parameter.LeaderboardPosition, position), (Parameter.StarsCollected, finalScore));

        /// <param name="rewardItems">Each in the form "type subtype amount".</param>
        public void StarTournamentLeaderboardRewardReceived(string? chestId, IEnumerable<string>? rewardItems) =>
            tracking.LogAtAnyTime(Event.StarTournamentRewardCollected, [(Parameter.RewardType, "eventFinish"), .. Rewards(Chest(chestId), rewardItems)]);

        // Shares its event with the leaderboard reward, and "milestone" tells them apart. Without
        // a chest ID, only the reward type is sent.
        public void StarTournamentMilestoneRewardReceived(string? chestId) =>
            tracking.LogAtAnyTime(Event.StarTournamentRewardCollected, [(Parameter.RewardType, "milestone"), .. Rewards(Chest(chestId), null)]);
    }

    /// <summary>Returns the rewards as numbered parameters, starting from 1. Chests come first.</summary>
    private static IEnumerable<AnalyticsParameter> Rewards(IEnumerable<string>? chestIds, IEnumerable<string>? rewardItems) =>
        (chestIds ?? []).Select(static id => $"chest_{id}")
            .Concat(rewardItems ?? [])
            .Select(static (reward, index) => (AnalyticsParameter)($"{Parameter.RewardPrefix}{index + 1}", reward));

    /// <summary>
    /// Turns a missing ID into an empty list, so that Rewards doesn't produce a bare "chest_" and
    /// shift the numbering. With ID "7" and one item, "chest_7" is reward 1 and the item is reward
    /// 2; with no ID, the item is reward 1.
    /// </summary>
    private static string[] Chest(string? id) => string.IsNullOrEmpty(id) ? [] : [id];
}
