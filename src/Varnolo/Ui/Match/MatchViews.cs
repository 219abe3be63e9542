/*
 * Builds the nodes of the match's menus, popups and overlays, new ones on each call. Most have a
 * class of their own, but the perk's announcement is a general NoticePopup set up in place.
 * BoosterIntroService opens that one and BoosterIntroPopup by their PopupMenu values.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Match.KeepPlaying;
using Varnolo.Ui.Match.PreMatch;
using Varnolo.Ui.Match.Stars;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Match;

/// <summary>The match's menus, popups and overlays, for the main scene.</summary>
public static class MatchViews
{
    public static IEnumerable<Stagenode> Build() =>
    [
        new BoardMenu(), new NoMapMenu(), new PlayerBoostView(), new LeftSideOpponentBoosts(), new StarBarView(),
        new PreMatchPopup(), new BoosterPurchasePopup(), new BoosterIntroPopup(), new KeepPlayingPopup(),
        new NoticePopup(PopupMenu.PerkUnlock, Phrases.MatchNewPerk, Phrases.MatchNewPerkText, BoostArt.TakeOne, below: [RuleDemo.RowOf(BoostKind.Perk)])
        {
            LeadsTo = static _ => GameMenu.Saga,
        },
    ];
}
