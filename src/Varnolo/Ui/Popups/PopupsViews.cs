using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Popups;

/// <summary>The popups of this folder, for the main scene.</summary>
public static class PopupsViews
{
    public static IEnumerable<Stagenode> Build() =>
    [
        new SettingsPopup(), new LanguageMenu(), new ExitAppPopup(), new RateUsPopup(), new UserNamePopup(), new AvatarSetupOnboardManager(),
        new NoticePopup(PopupMenu.PvPLockedPopup, Phrases.LockedTitle, Phrases.LockedDuels(OnlineModes.PvPLevel),
            BoostArt.Tile(ColorScheme.Opponent, MenuIcons.Duel))
        {
            LeadsTo = static menu => menu,
        },
        new NoticePopup(PopupMenu.PwFLockedPopup, Phrases.LockedTitle, Phrases.LockedFriends(OnlineModes.PwFLevel),
            BoostArt.Tile(ColorScheme.Player, MenuIcons.Friends))
        {
            LeadsTo = static menu => menu,
        },
    ];
}
