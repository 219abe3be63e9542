using System.Numerics;
using Varnolo.Match.Online.Ranks;

namespace Varnolo.Ui.Online.Ranks;

/// <summary>The highest league step that the player has ever reached. Hidden until they have won a trophy.</summary>
internal sealed class MaxDuelRankDisplay(DuelRankManager ranks) : SpecificDuelRankDisplay(ranks, Phrases.LeagueBest)
{
    public override Vector2 PreferredSize => new(480, 96);

    protected override void OnEnable()
    {
        DuelRankDisplay.Node.Active = Ranks.MostTrophies > 0;
        DuelRankDisplay.Display(Ranks.DuelRankList, Ranks.MostTrophies);
    }
}
