using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Popups;

/// <summary>The popups of this room, for the main scene.</summary>
public static class PopupsViews
{
    public static IEnumerable<Stagenode> Build() => 
    [
        new SettingsPopup(), new ExitAppPopup(), new HowToPlayPopup(), new RateUsPopup(), new UserNamePopup(),
        new NoticePopup(PopupMenu.PvPLockedPopup, "NOT YET OPEN", "Duels against other players open further along the map.", BoostArt.Tile(Coat.Opponent, Signs.Duel)) { LeadsTo = static menu => menu },
        new NoticePopup(PopupMenu.PwFLockedPopup, "NOT YET OPEN", "Matches with friends open further along the map.", BoostArt.Tile(Coat.Player, Signs.Friends)) { LeadsTo = static menu => menu },
    ];
}
