namespace Varnolo.Match.Online.Ranks;

/// <summary>Members of <see cref="DuelRankList"/> that the game doesn't use.</summary>
internal static class DuelRankListExtensions
{
    extension(DuelRankList list)
    {
        /// <summary>Whether the value is within the league, excluding its minimum, at which the player has no progress in it yet.</summary>
        public bool IsInDuelRank(int value, DuelRank rank)
        {
            var isBelowNextLeague = list.GetNextDuelRank(rank) is not { } next || value < next.MinTrophies;
            return value > rank.MinTrophies && isBelowNextLeague;
        }

        public bool AreInSameRank(int value1, int value2)
        {
            var first = list.GetDuelSubRank(value1);
            var second = list.GetDuelSubRank(value2);
            return Object.ReferenceEquals(first.DuelRank, second.DuelRank) && Object.ReferenceEquals(first.SubRank, second.SubRank);
        }
    }
}
