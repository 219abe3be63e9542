using System.Globalization;
using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    /// <summary>What happens in a win-streak event. Numbers are reported as text.</summary>
    extension(ITrackingManager tracking)
    {
        public void LogStreakFusionOfferShown(StreakReport streak, string surfaceCondition, string surfacingLocation) => tracking.Log(
            E.OfferShown,
            (P.EventType, streak.EventType),
            (P.OfferName, streak.VariantID),
            (P.SurfacingCondition, surfaceCondition),
            (P.SurfacingLocation, surfacingLocation),
            (P.StreakGoal, Text(streak.Goal)),
            (P.StartingStreakLevel, Text(streak.StartingLevel)),
            (P.CurrentStreak, Text(streak.CurrentStreak)),
            (P.HighestStreak, Text(streak.HighestStreak)),
            (P.NumberOfPopupViewed, Text(streak.PopupViews)),
            (P.NumberOfResetsForStreak, Text(streak.Resets)));

        /// <summary>Reports a win that has extended the streak.</summary>
        /// <param name="level">The player's next level.</param>
        public void StreakFusionIncreaseStreak(StreakReport streak, int level) => tracking.Log(
            E.StreakFusionIncreaseStreak,
            (P.EventType, streak.EventType),
            (P.OfferName, streak.VariantID),
            (P.CurrentStreak, Text(streak.CurrentStreak)),
            (P.StreakIncreaseAtLevel, Text(level)),
            (P.StartingStreakLevel, Text(streak.StartingLevel)),
            (P.HighestStreak, Text(streak.HighestStreak)),
            (P.NumberOfResetsForStreak, Text(streak.Resets)),
            (P.NumberOfPopupViewed, Text(streak.PopupViews)),
            (P.StreakGoal, Text(streak.Goal)));

        /// <summary>Reports a loss that has reset the streak.</summary>
        /// <param name="streak">The state after the loss.</param>
        public void StreakFusionReset(StreakReport streak, int failedLevel, int streakBeforeReset) => tracking.Log(
            E.StreakFusionReset,
            (P.EventType, streak.EventType),
            (P.OfferName, streak.VariantID),
            (P.StreakGoal, Text(streak.Goal)),
            (P.FailedStreakLevel, Text(failedLevel)),
            (P.NewStartingStreakLevel, Text(streak.StartingLevel)),
            (P.StreakBeforeReset, Text(streakBeforeReset)),
            (P.HighestStreak, Text(streak.HighestStreak)),
            (P.NumberOfResetsForStreak, Text(streak.Resets)));

        /// <summary>Reports that the player has reached the goal.</summary>
        /// <param name="level">The player's next level.</param>
        public void StreakFusionComplete(StreakReport streak, int level) => tracking.Log(
            E.StreakFusionComplete,
            (P.EventType, streak.EventType),
            (P.OfferName, streak.VariantID),
            (P.StreakCompleteAtLevel, Text(level)),
            (P.StartingStreakLevel, Text(streak.StartingLevel)),
            (P.HighestStreak, Text(streak.HighestStreak)),
            (P.NumberOfResetsForStreak, Text(streak.Resets)),
            (P.NumberOfPopupViewed, Text(streak.PopupViews)),
            (P.StreakGoal, Text(streak.Goal)),
            (P.StreakCompleteTime, Render(GameClock.UtcNow)));

        /// <summary>Reports that the event has ended before the player reached the goal.</summary>
        /// <param name="level">The player's next level.</param>
        public void StreakFusionExpired(StreakReport streak, int level, DateTime startTime, DateTime endTime) => tracking.Log(
            E.StreakFusionExpired,
            (P.EventType, streak.EventType),
            (P.OfferName, streak.VariantID),
            (P.CurrentStreak, Text(streak.CurrentStreak)),
            (P.StreakExpiredAtLevel, Text(level)),
            (P.StartingStreakLevel, Text(streak.StartingLevel)),
            (P.HighestStreak, Text(streak.HighestStreak)),
            (P.NumberOfResetsForStreak, Text(streak.Resets)),
            (P.NumberOfPopupViewed, Text(streak.PopupViews)),
            (P.StreakGoal, Text(streak.Goal)),
            (P.StreakExpiredTime, Render(GameClock.UtcNow)),
            (P.StreakStartTime, Render(startTime)),
            (P.StreakEndTime, Render(endTime)));

        /// <param name="rewardItems">Each in the form "type id amount rarity".</param>
        public void StreakFusionRewardReceived(string eventType, string variantID, IEnumerable<string> chestIds, IEnumerable<string> rewardItems) =>
            tracking.LogAtAnyTime(
                E.StreakFusionRewardCollected,
                [(P.RewardType, "eventFinish"), (P.EventType, eventType), (P.OfferName, variantID), .. Rewards(chestIds, rewardItems)]);
    }

    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    private static string Render(DateTime time) => time.ToString("yyyy-MM-ddTHH:mm:ss", CultureInfo.InvariantCulture);
}
