using Varnolo.Match.Online.Ranks;

namespace Varnolo.Ui.Online.Ranks;

/// <summary>The highest step that he has reached.</summary>
internal sealed class MaxDuelRankDisplay(DuelRankManager ranks) : SpecificDuelRankDisplay(ranks)
{
    protected override void OnEnable() => DuelRankDisplay.Display(Ranks.DuelRankList, Ranks.MaxRank);
}
