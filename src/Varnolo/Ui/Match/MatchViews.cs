using Stagix;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.Ui.Match;

/// <summary>The views around a match, for the main scene.</summary>
public static class MatchViews
{
    public static IEnumerable<Stagenode> Build() => [new BoardMenu(), new PlayerBoostView(), new LeftSideOpponentBoosts()];
}
