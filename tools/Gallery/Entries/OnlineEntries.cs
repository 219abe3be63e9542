/*
 * Brings the game into the online states that the gallery shows: duels, rooms for friends, the
 * leaderboard and leagues. Open is the base of every entry: it starts the game, sets the player's
 * name and trophies, initializes the online services and goes to a menu. The duel helpers build on
 * each other, from Open through FindOpponent and Play to EndDuel, so an entry can stop at any
 * stage of a match. After that, entries call services or displays directly to reach states that
 * would otherwise need another person. Where something arrives in its own time, the host waits for
 * a condition instead of a fixed period.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Match.Online.Ranks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Online;
using Varnolo.Ui.Online.Ranks;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Results;
using Varnolo.Ui.Widgets;
using static Gallery.RunningGame;

namespace Gallery;

/// <summary>Duels, friends and leagues, in a cloud that has only generated players.</summary>
static class OnlineEntries
{
    /// <summary>
    /// The entries that come from a Select are named after the status or popup they show, so adding
    /// a value to such a list is enough to add an entry.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("duel-home", "the duels page", GameEntries.BuildGame, 2) { Play = static host => Open(host, GameMenu.Pvp, 475) },
        new("duel-home-neighbours", "the duels page with the player's neighbours on the leaderboard", GameEntries.BuildGame, 1)
        {
            Play = static host => ShowNeighbours(host, 475),
        },
        new("duel-home-first", "the duels page of the player with the most trophies", GameEntries.BuildGame, 1)
        {
            Play = static host => ShowNeighbours(host, 9999),
        },
        .. new[] { MultiplayerStatus.ConnectFailed, MultiplayerStatus.ClientOutdated, MultiplayerStatus.Connecting }.Select(static status =>
            new Entry($"duel-home-{status}", "the duels page when other players can't be reached", GameEntries.BuildGame, 2)
            {
                Play = host =>
                {
                    // The page must be on the stage before it can be found and told its state, so
                    // the menu is opened as if the connection were fine. The status is then set by
                    // hand.
                    Open(host, GameMenu.Pvp, 475);
                    host.Stage.Scenes.FindFirst<MultiplayerPageDisplay>()!.GoToStatePage(status);
                },
            }),
        new("friends-again", "the friend wants a rematch", GameEntries.BuildGame, 4) { Play = static host => ShowRematchAnswer(host, wantsRematch: true) },
        new("friends-gone", "the friend has left", GameEntries.BuildGame, 4) { Play = static host => ShowRematchAnswer(host, wantsRematch: false) },
        new("friends-declined", "the friend has left while the player was waiting for a rematch", GameEntries.BuildGame, 2)
        {
            Play = static host =>
            {
                // A finished duel comes first, because the popup tells of a friend who left after
                // a match. The menu is changed before the popup is shown, so the popup appears
                // over the friends page.
                EndDuel(host, 475, isWon: true);
                Get<UIService>().GoToMenu(GameMenu.PwFHome);
                Get<UIService>().ShowPopup(PopupMenu.PwfRematchDeclined);
            },
        },
        new("friends-rematch-leave", "the player is about to stop waiting for a rematch", GameEntries.BuildGame, 1)
        {
            Play = static host =>
            {
                Open(host, GameMenu.PwFJoinMatchmaking, 0);
                // The rematch is started first, so that the question about closing the room is
                // asked while the player is waiting.
                Get<IPwFService>().StartRematch();
                Get<IPwFService>().AskToCloseRoom();
            },
        },
        new("duel-prepare", "choosing boosts before the search for an opponent", GameEntries.BuildGame, 1.5f)
        {
            Play = static host =>
            {
                Open(host, GameMenu.Pvp, 475);
                var menu = new OnlineMenuDisplay();
                // The menu display is put below the game's UI before the tap, because it isn't
                // part of the duels page here.
                UIManager.Instance!.GameUI.Add(new Stagenode("Guide") { menu });
                menu.OnTapMatch();
            },
        },
        new("duel-search", "the search for an opponent", GameEntries.BuildGame, 1.2f) { Play = static host => Open(host, GameMenu.PvPMatchMaking, 475) },
        new("duel-found", "an opponent was found", GameEntries.BuildGame, .5f)
        {
            Play = static host =>
            {
                // The callback sets this flag and Await watches it, so the entry ends with the
                // search page at the moment when an opponent is found. Here, the options say that
                // there are no others to meet.
                var isFound = false;
                Open(host, GameMenu.PvPMatchMaking, 475, meetsOthers: false);
                Get<IPvPService>().SubscribeToMatchFound(() => isFound = true);
                host.Await(() => isFound);
            },
        },
        new("duel-versus", "both players before the duel", GameEntries.BuildGame, 1.2f) { Play = static host => FindOpponent(host, 475) },
        new("duel-match", "a duel on the board", GameEntries.BuildGame, 3) { Play = static host => Play(host, 475) },
        new("duel-quit", "what it costs to leave a duel", GameEntries.BuildGame, .8f)
        {
            Play = static host => { Play(host, 475); GameEntries.Pause(host).OnTapQuitGame(); },
        },
        new("duel-won", "the results of a won duel", GameEntries.BuildGame, 4) { Play = static host => EndDuel(host, 475, isWon: true) },
        new("duel-climbed", "a won duel that leads to the next league step", GameEntries.BuildGame, 2.2f)
        {
            Play = static host =>
            {
                EndDuel(host, 475, isWon: true);
                // The results screen gets time to run before the change of rank. ChangeRank is
                // then called with fixed numbers, so the climb doesn't depend on what the duel
                // really earned.
                host.Run(4);
                host.Stage.Scenes.FindFirst<RankChangeDisplay>()!.ChangeRank(545, 30, 14, 15);
            },
        },
        new("duel-lost", "the results of a lost duel", GameEntries.BuildGame, 4) { Play = static host => EndDuel(host, 475, isWon: false) },
        new("leaderboard", "the leaderboard, with the player's own row and long names", GameEntries.BuildGame, 2) { IsSample = true, Play = ShowLeaderboard },
        new("leaderboard-empty", "the leaderboard while the cloud has no players", GameEntries.BuildGame, 2)
        {
            Play = static host => Open(host, GameMenu.Leaderboard, 475),
        },
        new("leagues", "all league steps and their rewards, for a player who was on a higher step before", GameEntries.BuildGame, 2)
        {
            Play = static host => ShowLeagues(host, 475, 905),
        },
        new("leagues-new", "the same for a player who has never won", GameEntries.BuildGame, 2) { Play = static host => ShowLeagues(host, 0, 0) },
        new("leagues-top", "the same for a player on the highest step", GameEntries.BuildGame, 2) { Play = static host => ShowLeagues(host, 1950, 1950) },
        new("agreement", "the terms, which a player must accept before meeting others", GameEntries.BuildGame, 1.5f)
        {
            Play = static host =>
            {
                Open(host, GameMenu.Pvp, 475);
                // The callback is empty, so accepting the terms leads nowhere from here.
                Get<TermsAgreementDisplay>().Display(static () => { });
            },
        },
        new("friends-home", "the friends page", GameEntries.BuildGame, 1) { Play = OpenFriends },
        new("friends-server-change", "changing the server's address", GameEntries.BuildGame, 1)
        {
            Play = static host => { OpenFriends(host); host.Tap(host.Stage.Scenes.FindFirst<PwFHomeMenu>()!.Node.AllBelow<SideButton>().Last().Node); },
        },
        new("friends-price", "the friends page when the player has used all free rooms", GameEntries.BuildGame, 1)
        {
            Play = static host =>
            {
                // The duels page is opened first and the friends page only after the free rooms
                // are used up, so that page is entered when a room already has its price.
                Open(host, GameMenu.Pvp, 0);
                var rooms = Get<IPwfSaveDataProvider>();
                while (rooms.GetUsedFreeRoomCount() < PwFConfigProvider.Instance.NumberOfFreeRoomGenerations) rooms.UseFreeRoomGeneration();
                Get<UIService>().GoToMenu(GameMenu.PwFHome);
            },
        },
        new("friends-server", "the friends page before a server's address is entered", GameEntries.BuildGame, 1)
        {
            Play = static host => Open(host, GameMenu.PwFHome, 0, meetsOthers: false),
        },
        new("friends-room", "the player's room with its code", GameEntries.BuildGame, 2)
        {
            Play = static host => { Open(host, GameMenu.PwFRoomGenMatchmaking, 0); Get<IPwFService>().PayWithFree(); },
        },
        new("friends-join", "joining a friend's room", GameEntries.BuildGame, 1) { Play = static host => Open(host, GameMenu.PwFJoinMatchmaking, 0) },
        .. new[]
        {
            PopupMenu.PvpInfo, PopupMenu.PvpUnlock, PopupMenu.PwfInfo, PopupMenu.PwfUnlock, PopupMenu.PwfRoomFull, PopupMenu.PwfRoomClosed,
            PopupMenu.DuelVoid, PopupMenu.DuelLate, PopupMenu.PwfCreateRoomError, PopupMenu.PwfConnectionError, PopupMenu.PwfInvalidRoomCode,
            PopupMenu.PwfRoomCloseConfirm, PopupMenu.PwfRematchUnanswered, PopupMenu.OutdatedGame, PopupMenu.OutdatedFriend, PopupMenu.OtherBoard,
        }.Select(static popup => new Entry($"popup-{popup}", "as the game shows it", GameEntries.BuildGame, 1)
        {
            Play = host => { Open(host, GameMenu.PwFHome, 0); Get<UIService>().ShowPopup(popup); },
        }),
    ];

    /// <summary>
    /// The order is important: the game must run before Get can find a service, and the player's
    /// name and trophies are set before the online services are initialized. Trophies of 0 stand
    /// for a player who hasn't won a duel.
    /// </summary>
    internal static void Open(HeadlessHost host, GameMenu menu, int trophies, bool meetsOthers = true)
    {
        GameEntries.Start(host);
        // This doesn't affect the running services. The pages only read it to check whether there can be other players.
        OnlineOptions.Current = new(CloudFile: meetsOthers ? "shared" : null);
        var player = Get<CharacterManager>().Player;
        player.SetUsername("Mila");
        player.SetTrophies(trophies);
        // These services are initialized together, so none of them may depend on another one in
        // this list being ready.
        host.Run(() => Task.WhenAll(
            Get<PvPManager>().Initialize(), Get<IPwFService>().Initialize(), Get<DuelSettlement>().Initialize(), Get<IBoardGameService>().Initialize(),
            Get<GameEvent>().Initialize()));
        // The match controller belongs to the services of the board scene, so it comes from that
        // scene's registry and not from Get. It is initialized after the general services and
        // before any menu is opened.
        host.Run(ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex)
            .Registry.GetService<IMatchController>()!.Initialize);
        Get<UIService>().GoToMenu(menu);
        // The menu gets half a second to appear, so callers can look for its displays straight
        // away.
        host.Run(.5f);
    }

    private static void OpenFriends(HeadlessHost host)
    {
        // The address is saved in the stage's settings before Open starts the game, so the friends
        // page already has a server. It is the loopback address, which stays on this computer.
        // "friends-server" skips this step to show the page without one.
        FriendServer.TrySave(host.Stage.Prefs, "127.0.0.1");
        Open(host, GameMenu.PwFHome, 0);
    }

    /// <summary>
    /// Await goes on while the menu is missing, because a comparison with null is false. One row
    /// isn't enough either, as that is the player's own, so the wait ends with the second.
    /// </summary>
    private static void ShowNeighbours(HeadlessHost host, int trophies)
    {
        Open(host, GameMenu.Pvp, trophies);
        // The player is alone on the leaderboard until the cloud has added generated players.
        host.Await(() => host.Stage.Scenes.FindFirst<PvPMenu>()?.Node.AllBelow<EntryDisplay>().Count() > 1);
    }

    private static void ShowLeaderboard(HeadlessHost host)
    {
        Open(host, GameMenu.Pvp, trophies: 1840);
        var player = Get<CharacterManager>().Player;
        // The country is set before MultiplayerProfile.Of reads the player for the card below.
        player.SetCountry("BA", "Bosnia & Herzegovina");
        // The keys are the ids under which the cards are saved. The player's own id makes that
        // card the player's row, and its 1840 trophies put it below the other two, with 12,345 and
        // 1900. Each card is saved in a run of its own and may replace an existing one.
        var cards = new Dictionary<string, MultiplayerProfile>
        {
            [player.PlayerId] = MultiplayerProfile.Of(player),
            ["first"] = new() { Name = "WOMBATWOMBAT", CountryName = "St. Vincent & Grenadines", Trophies = 12_345 },
            ["second"] = new() { Name = "Maximilienne", CountryName = "Bosnia & Herzegovina", Trophies = 1900 },
        };
        // The cloud also adds generated players.
        foreach (var (id, card) in cards)
            host.Run(() => Get<IFirestoreProvider>().TrySaveDataBatch(
                FirestoreConstants.UserSavesCollectionName, id,
                new Dictionary<string, object?> { [FirestoreConstants.MultiplayerProfileFieldName] = card }, mayReplace: static _ => true));
        // The leaderboard is opened only after all cards are saved, and the wait ends as soon as
        // it has a first row.
        Get<UIService>().GoToMenu(GameMenu.Leaderboard);
        host.Await(() => host.Stage.Scenes.FindFirst<LeaderboardMenu>()?.Node.GetBelow<EntryDisplay>() != null);
    }

    /// <summary>
    /// The current and the highest trophies are separate, so a player can have been further up: 475
    /// now and 905 before, for example. Both must be set on the rank manager before the league page
    /// is opened.
    /// </summary>
    private static void ShowLeagues(HeadlessHost host, int trophies, int maxTrophies)
    {
        Open(host, GameMenu.Pvp, trophies);
        Get<DuelRankManager>().TestTrophies = (trophies, maxTrophies);
        Get<UIService>().GoToMenu(GameMenu.LeagueRoad);
        host.Run(.5f);
    }

    private static void FindOpponent(HeadlessHost host, int trophies)
    {
        Open(host, GameMenu.Pvp, trophies);
        var isFound = false;
        // The subscription comes before the search, so a match that is found at once isn't missed.
        // The page for the found match is opened only after the wait.
        Get<IPvPService>().SubscribeToMatchFound(() => isFound = true);
        Get<MatchmakingManager>().FindStranger(0);
        host.Await(() => isFound);
        Get<UIService>().GoToMenu(GameMenu.PvPMatchFound);
    }

    /// <summary>
    /// The match can be launched only after FindOpponent has found somebody. The run afterwards
    /// takes the game from the page with both players towards the board.
    /// </summary>
    private static void Play(HeadlessHost host, int trophies)
    {
        FindOpponent(host, trophies);
        Get<IPvPService>().LaunchPvPMatch();
        host.Run(3);
    }

    /// <summary>Shows the results of a match with a friend, as if the friend had decided about a rematch.</summary>
    private static void ShowRematchAnswer(HeadlessHost host, bool wantsRematch)
    {
        // EndDuel returns when the game-over menu is open, so that menu can be found here. It is
        // then cleared to make room for the results of a match with a friend.
        EndDuel(host, 475, isWon: true);
        var menu = host.Stage.Scenes.FindFirst<GameOverMenu>()!;
        menu.Clear();
        // The search includes inactive objects, because the duel that was just played didn't lead
        // to this state.
        var results = host.Stage.Scenes.FindFirst<VictoryPwF>(onlyActive: false)!;
        results.EnterState();
        results.PopulateGameResults(new PvPResultsData(true)
        {
            Score = Varnolo.Ui.Results.FinalScore.Of(Get<IBoardGameService>().VarnoloCoreService?.LastGameMatchData),
        });
        // The state was entered by hand, so it is also updated by hand, once before each of the
        // 120 steps. This lets the results play out before the answer arrives.
        for (var i = 0; i < 120; i++)
        {
            results.UpdateState();
            host.Step();
        }
        var answer = wantsRematch ? RematchAnswer.WantsRematch : RematchAnswer.HasLeft;
        // The answer goes to two places: the request display gets the friend's name with it, and
        // the results state reacts to it.
        results.Node.GetBelow<RematchRequestDisplay>()!.Show("Bo", answer);
        results.ShowAnswer(answer);
    }

    private static void EndDuel(HeadlessHost host, int trophies, bool isWon)
    {
        Play(host, trophies);
        // The input controller belongs to the board scene, so it is taken from that scene's
        // registry, which has a running match only after Play.
        var board = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;
        // The cheat move ends the match at once. It always names the player's own id, and IsWin
        // says whether that player wins, so false gives the opponent the victory.
        board.GetService<IInputController>()!.TrySubmitMove(
            new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = Get<CharacterManager>().Player.PlayerId, IsWin = isWon }), forceMove: true);
        // The end of the match takes time to reach the menus. Callers rely on this wait, as they
        // look for the results screen right after it.
        host.Await(() => Get<UIService>().CurrentMenu == GameMenu.GameOver);
    }
}
