using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>Second names for members of the star tournament.</summary>
internal static class TournamentNames
{
    extension(IStarTournamentSaveDataProvider data)
    {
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

        public bool DoesPlayerRankChangeInFuture(out TimeSpan time) => HasTime(tournaments.GetTimeUntilOvertaken(), out time);

        public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger) => tournaments.FindPopupsFor(trigger);

        public IReadOnlyList<PopupMenu> TryGetTournamentAccessPointPopups() => tournaments.FindPopupsForTap();

        public bool HasPlayerEnteredTournament() => tournaments.HasJustEntered;
    }

    private static bool HasTime(TimeSpan? found, out TimeSpan time)
    {
        time = found ?? TimeSpan.MaxValue;
        return found != null;
    }
}
