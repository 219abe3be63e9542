namespace Varnolo.Match.Online.Ranks;

/// <summary>
/// Members of <see cref="DuelRankManager"/> that the game doesn't use. A rank that is a number is a number of trophies.
/// </summary>
internal static class DuelRankManagerExtensions
{
    private const int MaxClimbedSteps = 100;

    extension(DuelRankManager manager)
    {
        /// <summary>Returns how many trophies winning the duel earns, no matter how well it was played.</summary>
        public int GetWinRankChange() => LeaguesConfig.GetTrophyEarnedResult(isWin: true, manager.Trophies, manager.OpponentTrophies);

        /// <summary>Returns how many trophies losing or leaving the duel costs, as a negative number. Players can't lose more than they have.</summary>
        /// <param name="trophies">The player's trophies before the duel.</param>
        public int GetLossRankChange(int trophies) =>
            Math.Max(-trophies, LeaguesConfig.GetTrophyEarnedResult(isWin: false, trophies, manager.OpponentTrophies));

        /// <summary>Returns the places that the player reached in the last duel, from lowest to highest.</summary>
        public List<DuelSubRank> GetAdvancedDuelSubRanks()
        {
            var reachedPlaces = new List<DuelSubRank>();
            var (before, after) = manager.LastDuel;
            if (after <= before) return reachedPlaces;
            var ladder = manager.DuelRankList;
            var place = ladder.GetDuelSubRank(before);
            var newPlace = ladder.GetDuelSubRank(after);
            while (reachedPlaces.Count < MaxClimbedSteps && !ReferenceEquals(place.SubRank, newPlace.SubRank))
            {
                place = ladder.GetNextDuelSubRank(place);
                var isAboveLadder = place.SubRank == null;
                if (isAboveLadder) break;
                reachedPlaces.Add(place);
            }
            return reachedPlaces;
        }
    }
}
