using System.Globalization;
using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    extension(ITrackingManager tracking)
    {
        public void LogOfferShown(
            string? offerName, string? accessPoint, string? unlockCondition, string? purchaseCurrency, string? pricePoint, string? rewards, string? sku,
            bool forcedOffer) =>
            tracking.Log(E.OfferShown,
                (P.OfferName, offerName), (P.AccessPoint, accessPoint), (P.UnlockCondition, unlockCondition), (P.OfferCurrency, purchaseCurrency),
                (P.PricePoint, pricePoint), (P.Reward, rewards), (P.Forced, forcedOffer), (P.ProductID, sku));

        public void LogOfferDisplayData(
            string? offerName, string? accessPoint, string? unlockCondition, string? purchaseCurrency, string? rewards, bool forcedOffer) =>
            tracking.Log(E.OfferDisplayData,
                (P.OfferName, offerName), (P.AccessPoint, accessPoint), (P.UnlockCondition, unlockCondition), (P.OfferCurrency, purchaseCurrency),
                (P.Reward, rewards), (P.Forced, forcedOffer));

        /// <summary>Reports the outcome of the offer to continue after a defeat.</summary>
        public void LogEndGameOfferSurface(string? offerName, string? conclusion, string? failedReason, int offerAttemptIndex, string? sku) =>
            tracking.Log(E.OfferShown,
                (P.OfferName, offerName), (P.Conclusion, conclusion), (P.FailReason, failedReason), (P.OfferAttemptIndex, offerAttemptIndex),
                (P.ProductID, sku));

        public void LogInfiniteLivesEventClick() => tracking.Log(E.SpecialEventClick, (P.EventType, "infinite_lives"));

        public void LogInfiniteLivesOfferShown(bool clicked, string? sku) => tracking.Log(E.OfferShown,
            (P.OfferName, "infinite_lives"), (P.OfferCurrency, "RV"), (P.PricePoint, "null"), (P.Forced, clicked), (P.ProductID, sku));

        public void LogInterstitialNoAdsSpotAlertInteraction() => tracking.Log(E.SpecialEventOpen, (P.EventType, P.NoAdsEventType));

        public void LogStreakFusionOfferShown(
            string? eventType, string? offerVariantID, string? surfaceCondition, string? surfacingLocation, string? startingLevel, string? currentStreak,
            string? highestStreak, string? streakGoal, string? numberOfPopupViewed, string? numberOfResetsForStreak) =>
            tracking.Log(E.OfferShown,
                (P.EventType, eventType), (P.OfferName, offerVariantID), (P.SurfacingCondition, surfaceCondition), (P.SurfacingLocation, surfacingLocation),
                (P.StreakGoal, streakGoal), (P.StartingStreakLevel, startingLevel), (P.CurrentStreak, currentStreak), (P.HighestStreak, highestStreak),
                (P.NumberOfPopupViewed, numberOfPopupViewed), (P.NumberOfResetsForStreak, numberOfResetsForStreak));

        /// <param name="rewardItems">Each in the form "type id amount rarity".</param>
        public void StreakFusionRewardReceived(string? eventType, string? offerVariantID, IEnumerable<string>? chestIds, IEnumerable<string>? rewardItems) =>
            tracking.LogAtAnyTime(E.StreakFusionRewardCollected,
                [(P.RewardType, "eventFinish"), (P.EventType, eventType), (P.OfferName, offerVariantID), .. Rewards(chestIds, rewardItems)]);

        public void StreakFusionReset(
            string? eventType, string? offerVariantID, string? failedLevel, string? newStartingStreakLevel, string? streakBeforeReset, string? highestStreak,
            string? numberOfResetsForStreak, string? streakGoal) =>
            tracking.Log(E.StreakFusionReset,
                (P.EventType, eventType), (P.OfferName, offerVariantID), (P.StreakGoal, streakGoal), (P.FailedStreakLevel, failedLevel),
                (P.NewStartingStreakLevel, newStartingStreakLevel), (P.StreakBeforeReset, streakBeforeReset), (P.HighestStreak, highestStreak),
                (P.NumberOfResetsForStreak, numberOfResetsForStreak));

        public void StreakFusionComplete(
            string? eventType, string? offerVariantID, string? completeAtLevel, string? startingStreakLevel, string? highestStreak,
            string? numberOfResetsForStreak, string? numberOfPopupViewed, string? streakGoal) =>
            tracking.Log(E.StreakFusionComplete,
                (P.EventType, eventType), (P.OfferName, offerVariantID), (P.StreakCompleteAtLevel, completeAtLevel),
                (P.StartingStreakLevel, startingStreakLevel),
                (P.HighestStreak, highestStreak), (P.NumberOfResetsForStreak, numberOfResetsForStreak), (P.NumberOfPopupViewed, numberOfPopupViewed),
                (P.StreakGoal, streakGoal), (P.StreakCompleteTime, Render(GameClock.UtcNow)));

        public void StreakFusionExpired(
            string? eventType, string? offerVariantID, string? currentStreak, string? expiredAtLevel, string? startingStreakLevel, string? highestStreak,
            string? numberOfResetsForStreak, string? numberOfPopupViewed, string? streakGoal, DateTime startTime, DateTime endTime) =>
            tracking.Log(E.StreakFusionExpired,
                (P.EventType, eventType), (P.OfferName, offerVariantID), (P.CurrentStreak, currentStreak), (P.StreakExpiredAtLevel, expiredAtLevel),
                (P.StartingStreakLevel, startingStreakLevel), (P.HighestStreak, highestStreak), (P.NumberOfResetsForStreak, numberOfResetsForStreak),
                (P.NumberOfPopupViewed, numberOfPopupViewed), (P.StreakGoal, streakGoal), (P.StreakExpiredTime, Render(GameClock.UtcNow)),
                (P.StreakStartTime, Render(startTime)), (P.StreakEndTime, Render(endTime)));

        public void StreakFusionIncreaseStreak(
            string? eventType, string? offerVariantID, string? currentStreak, string? level, string? startingStreakLevel, string? highestStreak,
            string? numberOfResetsForStreak, string? numberOfPopupViewed, string? streakGoal) =>
            tracking.Log(E.StreakFusionIncreaseStreak,
                (P.EventType, eventType), (P.OfferName, offerVariantID), (P.CurrentStreak, currentStreak), (P.StreakIncreaseAtLevel, level),
                (P.StartingStreakLevel, startingStreakLevel), (P.HighestStreak, highestStreak), (P.NumberOfResetsForStreak, numberOfResetsForStreak),
                (P.NumberOfPopupViewed, numberOfPopupViewed), (P.StreakGoal, streakGoal));

        public void StarTournamentAutoSurfaced() => tracking.LogAtAnyTime(E.StarTournamentLeaderboardOpen, (P.Source, "forced"));

        public void StarTournamentOpened() => tracking.LogAtAnyTime(E.StarTournamentLeaderboardOpen, (P.Source, "access_point"));

        public void StarTournamentStarted() => tracking.LogAtAnyTime(E.StarTournamentUnlocked);

        public void StarTournamentCompleted(int finalScore, int position) =>
            tracking.LogAtAnyTime(E.StarTournamentLeaderboardFinish, (P.LeaderboardPosition, position), (P.StarsCollected, finalScore));

        /// <param name="rewardItems">Each in the form "type subtype amount".</param>
        public void StarTournamentLeaderboardRewardReceived(string? chestId, IEnumerable<string>? rewardItems) =>
            tracking.LogAtAnyTime(E.StarTournamentRewardCollected, [(P.RewardType, "eventFinish"), .. Rewards(Chest(chestId), rewardItems)]);

        public void StarTournamentMilestoneRewardReceived(string? chestId) =>
            tracking.LogAtAnyTime(E.StarTournamentRewardCollected, [(P.RewardType, "milestone"), .. Rewards(Chest(chestId), null)]);

        /// <summary>Does nothing, because only the rewards for milestones are reported.</summary>
        public void StarTournamentMilestoneCompleted(int totalStars) { }
    }

    /// <summary>Returns the rewards as numbered parameters, starting from 1. Chests come first.</summary>
    private static IEnumerable<AnalyticsParameter> Rewards(IEnumerable<string>? chestIds, IEnumerable<string>? rewardItems) =>
        (chestIds ?? []).Select(static id => $"chest_{id}")
            .Concat(rewardItems ?? [])
            .Select(static (reward, index) => (AnalyticsParameter)($"{P.RewardPrefix}{index + 1}", reward));

    private static string[] Chest(string? id) => string.IsNullOrEmpty(id) ? [] : [id];

    private static string Render(DateTime time) => time.ToString("yyyy-MM-ddTHH:mm:ss", CultureInfo.InvariantCulture);
}
