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
        BuildLockedNotice(PopupMenu.PvPLockedPopup, Phrases.LockedDuels(OnlineModes.PvPLevel), BoostArt.Tile(ColorScheme.Opponent, MenuIcons.Duel)),
        BuildLockedNotice(PopupMenu.PwFLockedPopup, Phrases.LockedFriends(OnlineModes.PwFLevel), BoostArt.Tile(ColorScheme.Player, MenuIcons.Friends)),
    ];

    /// <summary>Builds a notice that a mode is still locked. It returns to the menu behind it, whose button in the navigation bar is then highlighted again.</summary>
    private static NoticePopup BuildLockedNotice(PopupMenu popup, CombinedText text, Sprite hero) =>
        new(popup, Phrases.LockedTitle, text, hero) { LeadsTo = static menuBehind => menuBehind };
}
