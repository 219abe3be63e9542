namespace Varnolo.Match.Online.Ranks;

/// <summary>Members of <see cref="DuelRank"/> that the game doesn't use.</summary>
internal static class DuelRankExtensions
{
    extension(DuelRank league)
    {
        /// <summary>Returns the number of trophies at which the league's highest step begins.</summary>
        public int GetMaxRank() => league.MinTrophiesOfHighestStep;

        /// <summary>Returns the number of trophies at which the league begins.</summary>
        public int GetMinRank() => league.MinTrophies;
    }
}
