/*
 * Reports the course of a win-streak event: the offer, wins that extend the streak, resets,
 * completion, expiry and rewards. Apart from the reward method, each takes a StreakReport and
 * copies its values next to those that belong to the moment, such as the level. Nothing is stored
 * or checked against the report, so the caller must update the streak first and then pass its new
 * state. Text and Render format numbers and times the same way on every device. Completion and
 * expiry are stamped with the game clock when they are reported, not with a time from the caller.
 */
using System.Globalization;
using Event = Varnolo.Tracking.Constants.Events;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    /// <summary>What happens in a win-streak event. Numbers are reported as text.</summary>
    extension(ITrackingManager tracking)
    {
        // The variant's ID is sent as the offer's name, which is how the other streak events
        // identify it too, so they can be joined on it. PopupViews is sent as it stands in the
        // report, so whether this showing is included depends on when the caller builds the
        // report.
        public void LogStreakFusionOfferShown(StreakReport streak, string surfaceCondition, string surfacingLocation) => tracking.Log(
            Event.OfferShown,
            (Parameter.EventType, streak.EventType),
            (Parameter.OfferName, streak.VariantID),
            (Parameter.SurfacingCondition, surfaceCondition),
            (Parameter.SurfacingLocation, surfacingLocation),
            (Parameter.StreakGoal, Text(streak.Goal)),
            (Parameter.StartingStreakLevel, Text(streak.StartingLevel)),
            (Parameter.CurrentStreak, Text(streak.CurrentStreak)),
            (Parameter.HighestStreak, Text(streak.HighestStreak)),
            (Parameter.NumberOfPopupViewed, Text(streak.PopupViews)),
            (Parameter.NumberOfResetsForStreak, Text(streak.Resets)));

        /// <summary>Reports a win that has extended the streak.</summary>
        /// <param name="level">The player's next level.</param>
        public void StreakFusionIncreaseStreak(StreakReport streak, int level) => tracking.Log(
            Event.StreakFusionIncreaseStreak,
            (Parameter.EventType, streak.EventType),
            (Parameter.OfferName, streak.VariantID),
            (Parameter.CurrentStreak, Text(streak.CurrentStreak)),
            (Parameter.StreakIncreaseAtLevel, Text(level)),
            (Parameter.StartingStreakLevel, Text(streak.StartingLevel)),
            (Parameter.HighestStreak, Text(streak.HighestStreak)),
            (Parameter.NumberOfResetsForStreak, Text(streak.Resets)),
            (Parameter.NumberOfPopupViewed, Text(streak.PopupViews)),
            (Parameter.StreakGoal, Text(streak.Goal)));

        /// <summary>Reports a loss that has reset the streak.</summary>
        /// <param name="streak">The state after the loss.</param>
        public void StreakFusionReset(StreakReport streak, int failedLevel, int streakBeforeReset) => tracking.Log(
            Event.StreakFusionReset,
            (Parameter.EventType, streak.EventType),
            (Parameter.OfferName, streak.VariantID),
            (Parameter.StreakGoal, Text(streak.Goal)),
            (Parameter.FailedStreakLevel, Text(failedLevel)),
            (Parameter.NewStartingStreakLevel, Text(streak.StartingLevel)),
            (Parameter.StreakBeforeReset, Text(streakBeforeReset)),
            (Parameter.HighestStreak, Text(streak.HighestStreak)),
            (Parameter.NumberOfResetsForStreak, Text(streak.Resets)));

        /// <summary>Reports that the player has reached the goal.</summary>
        /// <param name="level">The player's next level.</param>
        public void StreakFusionComplete(StreakReport streak, int level) => tracking.Log(
            Event.StreakFusionComplete,
            (Parameter.EventType, streak.EventType),
            (Parameter.OfferName, streak.VariantID),
            (Parameter.StreakCompleteAtLevel, Text(level)),
            (Parameter.StartingStreakLevel, Text(streak.StartingLevel)),
            (Parameter.HighestStreak, Text(streak.HighestStreak)),
            (Parameter.NumberOfResetsForStreak, Text(streak.Resets)),
            (Parameter.NumberOfPopupViewed, Text(streak.PopupViews)),
            (Parameter.StreakGoal, Text(streak.Goal)),
            (Parameter.StreakCompleteTime, Render(GameClock.UtcNow)));

        /// <summary>Reports that the event has ended before the player reached the goal.</summary>
        /// <param name="level">The player's next level.</param>
        public void StreakFusionExpired(StreakReport streak, int level, DateTime startTime, DateTime endTime) => tracking.Log(
            Event.StreakFusionExpired,
            (Parameter.EventType, streak.EventType),
            (Parameter.OfferName, streak.VariantID),
            (Parameter.CurrentStreak, Text(streak.CurrentStreak)),
            (Parameter.StreakExpiredAtLevel, Text(level)),
            (Parameter.StartingStreakLevel, Text(streak.StartingLevel)),
            (Parameter.HighestStreak, Text(streak.HighestStreak)),
            (Parameter.NumberOfResetsForStreak, Text(streak.Resets)),
            (Parameter.NumberOfPopupViewed, Text(streak.PopupViews)),
            (Parameter.StreakGoal, Text(streak.Goal)),
            (Parameter.StreakExpiredTime, Render(GameClock.UtcNow)),
            (Parameter.StreakStartTime, Render(startTime)),
            (Parameter.StreakEndTime, Render(endTime)));

        /// <param name="rewardItems">Each in the form "type id amount rarity".</param>
        public void StreakFusionRewardReceived(string eventType, string variantID, IEnumerable<string> chestIds, IEnumerable<string> rewardItems) =>
            tracking.LogAtAnyTime(
                Event.StreakFusionRewardCollected,
                [(Parameter.RewardType, "eventFinish"), (Parameter.EventType, eventType), (Parameter.OfferName, variantID), .. Rewards(chestIds, rewardItems)]);
    }

    /// <summary>
    /// Keeps these values as text, unlike the tournament's score and position, which are sent as
    /// numbers. Passing the integer directly would change the type of the reported value. The
    /// invariant culture matters for negative numbers, whose sign can differ between cultures.
    /// </summary>
    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// The invariant culture fixes the calendar and the colon, both of which a device's culture
    /// could otherwise replace. Fractions of a second are cut off, not rounded: 14:07:05.900 ends
    /// in "T14:07:05". The text carries no time zone and nothing is converted, so start and end
    /// times should be passed in UTC to be comparable with the completion and expiry times, which
    /// come from GameClock.UtcNow.
    /// </summary>
    private static string Render(DateTime time) => time.ToString("yyyy-MM-ddTHH:mm:ss", CultureInfo.InvariantCulture);
}
