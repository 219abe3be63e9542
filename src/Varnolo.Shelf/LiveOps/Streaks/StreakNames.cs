/*
 * Offers the streak event's data and service under other names, mostly by forwarding. The reserve
 * members set or clear one flag through SetAtStake, and IsStreakOnReserve reads IsAtStake from the
 * active streak. The offer and activity lookups turn a nullable result into a bool with out
 * values.
 */
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Streaks;

/// <summary>Second names for members of the streak event. Some of them call the event a tournament, and a streak that is at stake "reserved".</summary>
internal static class StreakNames
{
    extension(ActiveStreakFusion streak)
    {
        public bool IsStreakOnReserve => streak.IsAtStake;
    }

    extension(IStreakFusionSaveDataProvider data)
    {
        // Without an active streak this is false, and the streak isn't examined.
        public bool IsStreakComplete() => data.HasActiveStreak(out var active) && active.IsComplete;

        public void StreakFusionExpired() => data.ArchiveIfExpired();

        // Calls GrantReward, so treat this as an action and not as a query.
        public IReadOnlyList<PaidChest> RewardCollected() => data.GrantReward();

        public void ReserveStreakFusion() => data.SetAtStake(true);

        public void ClearReserveStreakFusion() => data.SetAtStake(false);

        public void CheckIfPlayerShouldLoseStreak() => data.LoseStreakAtStake();
    }

    extension(IStreakFusionService streaks)
    {
        public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger) => streaks.FindPopupsFor(trigger);

        public IReadOnlyList<PopupMenu> TryGetStreakFusionAccessPointPopups() => streaks.CountTapAndFindPopups();

        public bool TryGetCurrentOfferData(out StreakFusionOfferData offer, out DateTime endDateTime)
        {
            var found = streaks.FindOffer();
            (offer, endDateTime) = found ?? (new StreakFusionOfferData(), default);
            return found != null;
        }

        public bool IsActive() => streaks.Active != null;

        // Uses the overload with the end date and discards that date.
        public bool IsActive(out int goal, out int current) => streaks.IsActive(out goal, out current, out _);

        public bool IsActive(out int goal, out int current, out DateTime endDateTime)
        {
            // Read once, so that all the values come from the same streak. Without one, the caller
            // gets 0, 0, the default date and false.
            var active = streaks.Active;
            goal = active?.StreakGoal ?? 0;
            current = active?.CurrentStreak ?? 0;
            endDateTime = active?.EndDateTime ?? default;
            return active != null;
        }
    }
}
