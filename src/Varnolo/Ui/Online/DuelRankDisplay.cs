using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Match.Online.Ranks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>A step of the leagues as its badge, with a number of trophies below.</summary>
public class DuelRankDisplay : Widget
{
    private readonly Picture _icon = new();
    private readonly Label _value = new(Words.Bold(Words.Line)), _name = new(Words.Caption) { Fit = TextFit.Shrink };

    public override Vector2 PreferredSize => new(240, 280);

    public DuelSubRank ShowingDuelSubRank { get; private set; }

    public void Display(DuelRankList ladder, int rank)
    {
        _value.Says = CombinedText.Number(rank);
        Display(ladder.GetDuelSubRank(rank));
    }

    /// <summary>A whole league shows its first step.</summary>
    public void Display(DuelRank rank) => Display(new DuelSubRank(rank, rank.SubRanks[^1]));

    public void Display(DuelSubRank rank)
    {
        ShowingDuelSubRank = rank;
        _icon.Sprite = rank.SubRank == null ? null : LeagueArt.Badge(LeaguesConfig.GetLeagueFromTrophies(rank.SubRank.BaseValue));
        _name.Says = rank.SubRank?.SubRankName;
    }

    protected override void Build()
    {
        Node.Add(new Stagenode("Icon", Rect.Around(0, 48, 176, 176)) { _icon });
        Node.Add(new Stagenode("Name", Rect.Around(0, -64, Node.Size.X, 44)) { _name });
        Node.Add(new Stagenode("Value", Rect.Around(0, -112, Node.Size.X, 56)) { _value });
    }
}

/// <summary>The highest step that the player has ever reached.</summary>
public sealed class MaxDuelRankDisplay(DuelRankManager ranks) : DuelRankDisplay
{
    protected override void OnEnable() => Display(ranks.DuelRankList, (int)Math.Max(ranks.Rank, DuelPlayer.Self?.maxRank ?? 0));
}

/// <summary>The step that comes next, and how many trophies lead to it; nothing at the top.</summary>
public sealed class NextTierDuelRankDisplay(DuelRankManager ranks) : DuelRankDisplay
{
    protected override void OnEnable()
    {
        var next = ranks.DuelRankList.GetNextDuelSubRank(ranks.GetDuelSubRank());
        Node.Active = next.SubRank != null;
        Display(next);
    }
}
