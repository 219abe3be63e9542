using Stagix;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Match.PreMatch;

namespace Varnolo.Ui.Match;

/// <summary>The views around a match, for the main scene.</summary>
public static class MatchViews
{
    public static IEnumerable<Stagenode> Build() => [new BoardMenu(), new PlayerBoostView(), new LeftSideOpponentBoosts(), new PreMatchPopup(), new BoosterPurchasePopup(), new BoosterIntroPopup()];
}
