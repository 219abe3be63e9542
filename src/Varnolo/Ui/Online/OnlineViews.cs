/*
 * Builds the menu and popup nodes of online play in one list. Build creates new nodes at each
 * call, while the two tile sprites are shared between calls. Other menus open these popups by
 * their PopupMenu value, so a popup that is missing from the list has no notice here.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Online;

/// <summary>The menus and notices of online play, for the main scene.</summary>
public static class OnlineViews
{
    /// <summary>
    /// Painted in the opponent's colours for duels and the player's for friends, so notices show
    /// which mode they belong to.
    /// </summary>
    private static readonly Sprite Duel = BoostArt.Tile(ColorScheme.Opponent, MenuIcons.Duel), Friends = BoostArt.Tile(ColorScheme.Player, MenuIcons.Friends);

    /// <summary>
    /// HowToMeet is read during this call, so a server address entered later doesn't change which
    /// text the PwfUnlock notice got. PwfInvalidRoomCode sets no LeadsTo, unlike the notices around
    /// it: PwFHomeMenu shows it over itself, and lets the player go on typing the code when it
    /// closes.
    /// </summary>
    public static IEnumerable<Stagenode> Build() =>
    [
        new PvPMenu(), new PvPMatchMakingMenu(), new LeaderboardMenu(), new LeagueRoadMenu(), new PvPLockedMenu(), new PwFLockedMenu(),
        new PwFHomeMenu(), new PwFRoomGenMatchmakingMenu(), new PwFJoinMatchmakingMenu(), new PvPMatchFoundMenu(),
        new NoticePopup(PopupMenu.PvpInfo, Phrases.DuelTitle, Phrases.DuelInfo(OnlineModes.DuelTarget), Duel),
        new NoticePopup(PopupMenu.DuelVoid, Phrases.DuelTitle, Phrases.DuelVoid, Duel),
        new NoticePopup(PopupMenu.DuelLate, Phrases.DuelTitle, Phrases.ScoreYouAway, Duel),
        new NoticePopup(PopupMenu.PvpUnlock, Phrases.DuelOpen, Phrases.DuelOpenText, Duel, isOffer: true) { LeadsTo = static _ => GameMenu.Pvp },
        new NoticePopup(PopupMenu.PwfInfo, Phrases.FriendsTitle, Phrases.FriendsInfo, Friends),
        new NoticePopup(PopupMenu.PwfUnlock, Phrases.FriendsOpen, HowToMeet, Friends, isOffer: true) { LeadsTo = static _ => GameMenu.PwFHome },
        BuildNotice(PopupMenu.PwfRoomFull, Phrases.FriendsFullTitle, Phrases.FriendsFullText),
        BuildNotice(PopupMenu.PwfRoomClosed, Phrases.FriendsClosedTitle, Phrases.FriendsClosedText),
        BuildNotice(PopupMenu.PwfRematchUnanswered, Phrases.FriendsRematch, Phrases.FriendsRematchUnanswered),
        BuildNotice(PopupMenu.PwfCreateRoomError, Phrases.FriendsErrorTitle, Phrases.FriendsErrorText),
        BuildNotice(PopupMenu.PwfConnectionError, Phrases.OnlineTitle, Phrases.FriendsConnectionText),
        new NoticePopup(PopupMenu.PwfInvalidRoomCode, Phrases.FriendsCodeTitle, Phrases.FriendsCodeText),
        BuildNotice(PopupMenu.OutdatedGame, Phrases.OnlineOutdated, Phrases.OnlineOutdatedText),
        BuildNotice(PopupMenu.OutdatedFriend, Phrases.OnlineFriendOutdated, Phrases.OnlineFriendOutdatedText),
        BuildNotice(PopupMenu.OtherBoard, Phrases.OnlineBoards, Phrases.OnlineBoardsText),
        new PwfRoomCloseConfirm(), new RematchDeclinedPopup(),
    ];

    /// <summary>Explains how to play with friends. Without a server address, the player can't create a room and must enter an address first.</summary>
    private static CombinedText HowToMeet => OnlineOptions.Current.CanHaveOtherPlayers ? Phrases.FriendsOpenText : Phrases.FriendsOpenAddress;

    /// <summary>
    /// Creates a notice without a picture that leads to the friends menu. Use the constructor
    /// directly for a notice that must lead elsewhere or nowhere.
    /// </summary>
    private static NoticePopup BuildNotice(PopupMenu popup, CombinedText headline, CombinedText text) =>
        new(popup, headline, text) { LeadsTo = static _ => GameMenu.PwFHome };
}
