using Varnolo.Players.Prizes;

namespace Varnolo.Match.Online.Ranks;

/// <summary>Members of <see cref="DuelRank"/> and <see cref="DuelSubRank"/> that the game doesn't use.</summary>
internal static class DuelRankExtensions
{
    extension(DuelRank league)
    {
        /// <summary>Returns the number of trophies at which the league's highest step begins.</summary>
        public int GetMaxRank() => league.MinTrophiesOfHighestStep;

        /// <summary>Returns the number of trophies at which the league begins.</summary>
        public int GetMinRank() => league.MinTrophies;
    }

    /// <summary>Returns the prizes for each match won on this step.</summary>
    public static List<Prize> GetPerMatchPrizes(this DuelSubRank step) => [.. step.DuelRank?.PerMatchPrizes ?? [], .. step.SubRank?.PerMatchPrizes ?? []];
}
