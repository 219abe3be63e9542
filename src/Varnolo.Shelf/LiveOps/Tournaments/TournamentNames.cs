using Varnolo.Core.Utilities;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>Second names for members of the star tournament, and members that the game doesn't use.</summary>
internal static class TournamentNames
{
    extension(ActiveStarTournament tournament)
    {
        /// <summary>Formats the time from one moment to another in its two largest units.</summary>
        public static string GetTimeRemaining(DateTime time, DateTime target) => (target - time).ShowBiggestTime();

        public string GetRemainingTimeString(DateTime time) => ActiveStarTournament.GetTimeRemaining(time, tournament.EndTime);

        public string GetTimeToStart(DateTime time) => ActiveStarTournament.GetTimeRemaining(time, tournament.StartTime);
    }

    extension(IStarTournamentSaveDataProvider data)
    {
        public int TournamentCount => data.Finished.Count;

        /// <summary>The player's position in the last finished tournament. 0 before the first.</summary>
        public int LastPosition => data.Finished.LastOrDefault().FinalPosition;

        public IReadOnlyList<PaidChest> CollectedOutStandingReward() => data.GrantReward();
    }

    extension(IStarTournamentService tournaments)
    {
        public IReadOnlyList<PaidChest> CollectedOutStandingReward() => tournaments.GrantReward();

        public bool TryGetCurrentStarTournamentData(out StarTournamentOfferData offer, out DateTime endDateTime)
        {
            var found = tournaments.FindOffer();
            (offer, endDateTime) = found ?? (new StarTournamentOfferData(), default);
            return found != null;
        }

        // These get the maximum value if there is nothing to wait for.
        public bool TryGetTimeTillCompletion(out TimeSpan time) => HasTime(tournaments.GetTimeUntilResult(), out time);

        public bool TryGetTimeTillEndingRange(out TimeSpan time) => HasTime(tournaments.GetTimeUntilEndingSoon(), out time);

        public bool DoesPlayerRankChangeInFuture(out TimeSpan time) => HasTime(tournaments.GetTimeUntilOvertakenReminder(), out time);

        /// <param name="trigger">Ignored, because the caller has already checked it.</param>
        public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger) => tournaments.FindPopupsToSurface();

        public IReadOnlyList<PopupMenu> TryGetTournamentAccessPointPopups() => tournaments.FindCurrentPopups();

        public bool HasPlayerEnteredTournament() => tournaments.HasJustEntered;
    }

    private static bool HasTime(TimeSpan? found, out TimeSpan time)
    {
        time = found ?? TimeSpan.MaxValue;
        return found != null;
    }
}
