using System.Numerics;
using Stagix;
using Varnolo.Match.Online.Ranks;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online.Ranks;

/// <summary>All leagues along one road, with the highest at the top. It opens at the player's league.</summary>
internal sealed class RankListDisplay : Widget
{
    /// <summary>The leagues in the order of the rows, from the highest to the lowest.</summary>
    private readonly DuelRank[] _leagues;
    private readonly ScrollList<LeagueDisplay> _list;

    public RankListDisplay(DuelRankManager ranks, PlayerProfile player)
    {
        Ranks = ranks;
        _leagues = [.. ranks.DuelRankList.Ranks.Reverse()];
        _list = new(LeagueDisplay.Height, () => new(ranks, player), (row, index) => row.Display(_leagues[index]))
        {
            Count = _leagues.Length,
            InitialIndex = Find(ranks.GetDuelRank()),
            CoveredHeight = ReachesBar.RaisedButton,
        };
    }

    internal DuelRankManager Ranks { get; }

    public override Vector2 PreferredSize => _list.PreferredSize;

    public void ScrollToDuelRank(DuelRank? league)
    {
        if (league != null) _list.ScrollTo(Find(league));
    }

    /// <summary>Makes the list scroll to the league of another display when that is tapped.</summary>
    public SpecificDuelRankDisplay ScrollWhenTapped(SpecificDuelRankDisplay display)
    {
        display.OnDisplayTapped += _ =>
        {
            var step = display.DuelRankDisplay.ShowingDuelSubRank;
            ScrollToDuelRank(step.DuelRank);
        };
        return display;
    }

    protected override void Build() => Node.Add(new Stagenode("List") { _list }.Fill());

    private int Find(DuelRank? league) => league == null ? 0 : Array.IndexOf(_leagues, league);
}
