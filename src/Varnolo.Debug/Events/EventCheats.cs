using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;

namespace Varnolo.Debug.Events;

/// <summary>Changes to the player's events that only testers can make. Without an event, they do nothing.</summary>
internal static class EventCheats
{
    extension(IStreakFusionSaveDataProvider streaks)
    {
        public void DebugTimeOffset(TimeSpan offset)
        {
            if (streaks.HasActiveStreak(out var active))
                streaks.SetActiveStreakFusion(active with { StartDateTime = active.StartDateTime - offset, EndDateTime = active.EndDateTime - offset });
        }

        public void DebugSetTimeBeforeEnd(TimeSpan time)
        {
            if (streaks.HasActiveStreak(out var active)) streaks.SetActiveStreakFusion(active with { EndDateTime = GameClock.UtcNow + time });
        }

        public void DebugIncreaseStreak()
        {
            if (!streaks.HasActiveStreak(out var active)) return;
            // The player's next level stays the same, so a longer streak must have started earlier.
            streaks.SetActiveStreakFusion(active with { StartingLevel = active.StartingLevel - 1 });
            streaks.TryIncreaseStreak();
        }
    }

    extension(IStarTournamentSaveDataProvider tournaments)
    {
        /// <summary>Advances the tournament by this much time, even if it has already ended.</summary>
        public void CheatsOffsetTime(TimeSpan offset)
        {
            if (tournaments.HasActiveTournament(out var active) || tournaments.HasEndedTournament(out active))
                tournaments.SetActiveTournament(active with { StartTime = active.StartTime - offset, EndTime = active.EndTime - offset });
        }
    }
}
