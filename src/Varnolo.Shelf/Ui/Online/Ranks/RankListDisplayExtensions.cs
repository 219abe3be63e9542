namespace Varnolo.Ui.Online.Ranks;

internal static class RankListDisplayExtensions
{
    extension(RankListDisplay list)
    {
        public void OnTapCurrentDuelRank() => list.ScrollToDuelRank(list.Ranks.GetDuelRank());

        /// <summary>Scrolls to the league of the player's next step, which may be the same league.</summary>
        public void OnTapNextDuelRank()
        {
            var nextStep = list.Ranks.DuelRankList.GetNextDuelSubRank(list.Ranks.GetDuelSubRank());
            list.ScrollToDuelRank(nextStep.DuelRank);
        }
    }
}
