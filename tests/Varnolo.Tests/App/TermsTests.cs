/*
 * Checks the steps between the online menus and a duel or a friend's room in a complete headless
 * game on the newer board. The constructor directs the online part to a cloud file in the test's
 * own folder and then launches the game. Tests open menus through UIService, tap or type as a
 * player would, and set CloudConditions to delay or cut the connection. The clock shift and the
 * online options are static, so Dispose resets them after closing the game.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Payments;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Online;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Widgets;
using static Gallery.RunningGame;
using static Varnolo.Tests.App.WholeGame;

namespace Varnolo.Tests.App;

/// <summary>
/// Tests what players see before they play online: the terms, once, the price of a room, and a notice if a friend's game reports that the player's own game
/// is outdated.
/// </summary>
public sealed class TermsTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// Initialised before the constructor body replaces the options, so it holds the earlier ones
    /// for Dispose.
    /// </summary>
    private readonly OnlineOptions _originalOptions = OnlineOptions.Current;
    private readonly HeadlessHost _host;

    public TermsTests()
    {
        OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "shared.db"));
        _host = Launch(_folder, isOlderBoard: false);
    }

    /// <summary>
    /// Null while no dialog is open, which the tests use to check that one has closed or never
    /// appeared.
    /// </summary>
    private Stagenode? DialogNode => _host.Stage.Scenes.Persistent.Roots.FirstOrDefault(static node => node.Name == "Dialog");

    public void Dispose()
    {
        _host.Dispose();
        // A shift left in place would let later tests run hours ahead.
        GameClock.Shift = TimeSpan.Zero;
        OnlineOptions.Current = _originalOptions;
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }

    [Fact]
    public void A_duel_requires_the_player_to_accept_the_terms_once()
    {
        using var errors = new ErrorLog();
        Get<UIService>().GoToMenu(GameMenu.Pvp);
        _host.Run(2);
        PressPlay();
        // Going back declines the terms. The player stays in the menu, and the next press must ask
        // again.
        _host.Stage.Input.GoBack();
        _host.Run(1);
        Assert.Null(DialogNode);
        Assert.Equal(GameMenu.Pvp, Get<UIService>().CurrentMenu);

        PressPlay();
        _host.Tap(DialogNode!.GetBelow<MainButton>()!.Node);
        _host.Run(1);
        Assert.Null(DialogNode);
        Assert.Equal(GameMenu.PvPMatchMaking, Get<UIService>().CurrentMenu);
        // The agreement has to be part of the profile's JSON, not just remembered by the dialog.
        Assert.Contains(PlayerProfile.HasAgreedTag, Get<CharacterManager>().Player.ToJson());

        var hasContinued = false;
        // With the terms accepted, the callback must run within this call, as no frame follows
        // before the check.
        Get<TermsAgreementDisplay>().Display(() => hasContinued = true);
        Assert.True(hasContinued);
        Assert.Empty(errors.Errors);
    }

    [Fact]
    public void The_outdated_version_notice_disappears_when_the_player_leaves_the_duel_menu()
    {
        var multiplayer = MultiplayerManager.Instance!;
        Get<UIService>().GoToMenu(GameMenu.PwFHome);
        _host.Run(2);
        // The mark is set outside the duel menu and must still be there on entering it. Only
        // leaving that menu clears it, so the next visit can connect.
        multiplayer.MarkAsOutdated();
        Get<UIService>().GoToMenu(GameMenu.Pvp);
        _host.Run(2);
        Assert.Equal(MultiplayerStatus.ClientOutdated, multiplayer.Status);
        Get<UIService>().GoToMenu(GameMenu.PwFHome);
        _host.Run(2);
        Get<UIService>().GoToMenu(GameMenu.Pvp);
        _host.Await(() => multiplayer.Status == MultiplayerStatus.Connected);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Leaving_the_menu_before_the_cloud_responds_cancels_the_duel(bool isOffline)
    {
        var screens = Get<UIService>();
        screens.GoToMenu(GameMenu.Pvp);
        _host.Run(2);
        var cloud = Get<CloudConditions>();
        // The delay keeps the request unanswered while the menu changes. The two cases cover an
        // answer and a failure that both come too late.
        cloud.Delay = TimeSpan.FromSeconds(.2);
        cloud.IsOffline = isOffline;
        _host.Run(() =>
        {
            // The tap's task is started but not awaited here, so the menu changes while it is
            // pending. Returning the task lets the host run until it has finished.
            var play = _host.Stage.Scenes.FindFirst<PvPMenu>()!.OnTapAsync();
            screens.GoToMenu(GameMenu.Saga);
            return play;
        });
        _host.Run(1);
        Assert.Equal(GameMenu.Saga, screens.CurrentMenu);
        Assert.Equal(PopupMenu.None, screens.CurrentPopup);
        Assert.Null(DialogNode);
    }

    [Fact]
    public void Starting_matchmaking_closes_any_open_popup()
    {
        var screens = Get<UIService>();
        screens.ShowPopup(PopupMenu.PwfCreateRoomError);
        _host.Run(.1f);
        screens.GoToMenu(GameMenu.PvPMatchMaking);
        _host.Run(1);
        Assert.Equal(GameMenu.PvPMatchMaking, screens.CurrentMenu);
        Assert.Equal(PopupMenu.None, screens.CurrentPopup);
    }

    [Fact]
    public void A_typed_server_address_stays_when_a_popup_closes()
    {
        // The saved address differs from the one typed below, so the test would notice if closing
        // the popup loaded the saved one again.
        FriendServer.TrySave(_host.Stage.Prefs, "192.0.2.1");
        var screens = Get<UIService>();
        screens.GoToMenu(GameMenu.PwFHome);
        _host.Run(2);
        _host.Tap(_host.Stage.Scenes.FindFirst<PwFHomeMenu>()!.Node.AllBelow<SideButton>().Last().Node);
        _host.Run(1);
        AddressBox().Text = "192.0.2.2";
        screens.ShowPopup(PopupMenu.UserNameInput);
        _host.Run(1);
        screens.GoBackPopup();
        _host.Run(1);
        Assert.Equal(PopupMenu.None, screens.CurrentPopup);
        Assert.Equal("192.0.2.2", AddressBox().Text);

        InputBox AddressBox() => _host.Stage.Scenes.FindFirst<ServerPanel>()!.Node.GetBelow<InputBox>()!;
    }

    /// <summary>Players get a free room back every four hours.</summary>
    [Theory]
    [InlineData(3, 5)]
    [InlineData(5, 10)]
    public void A_free_room_can_become_available_while_the_menu_is_open(int hours, int gemsLeft)
    {
        // Uses up the free rooms first, so that only the passing of time can bring one back.
        var rooms = Get<IPwfSaveDataProvider>();
        while (rooms.GetUsedFreeRoomCount() < Get<IPwFConfigProvider>().NumberOfFreeRoomGenerations) rooms.UseFreeRoomGeneration();
        var wallet = Get<IWalletDataProvider>();
        // After three hours no room is free, so one costs 5 of the 10 gems. If the second click
        // were charged too, nothing would be left. After five hours a free room is back and the 10
        // gems remain.
        wallet.SetAmount(WalletConst.GemID, 10);
        // Without this tag the terms would open and hold up the tap on the button.
        Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasAgreedTag);
        Get<UIService>().GoToMenu(GameMenu.PwFHome);
        _host.Run(2);
        // The clock moves on only after the menu has opened, so the menu has to notice the free
        // room by itself.
        GameClock.Shift = TimeSpan.FromHours(hours);
        // The second half of a double click comes while the first payment is being saved.
        Get<ITransactionModule>().Granted += _ => Get<IPwFService>().PayWithGems();
        _host.Tap(_host.Stage.Scenes.FindFirst<PwFHomeMenu>()!.Node.GetBelow<MainButton>()!.Node);
        _host.Await(() => Get<UIService>().CurrentMenu == GameMenu.PwFRoomGenMatchmaking);
        _host.Run(1);
        Assert.Equal(gemsLeft, wallet.GetAmount(WalletConst.GemID));
    }

    [Fact]
    public void A_wrong_room_code_stays_so_that_the_player_can_correct_it()
    {
        Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasAgreedTag);
        var screens = Get<UIService>();
        screens.GoToMenu(GameMenu.PwFHome);
        _host.Run(2);
        _host.Tap(CodeBox().Node);
        _host.Stage.Input.Type("ABCDEF");
        _host.Stage.Input.PressKey(Key.Enter);
        _host.Await(() => screens.CurrentPopup == PopupMenu.PwfRoomFull);
        _host.Run(1);
        screens.GoBackPopup();
        _host.Run(1);
        // Typing goes on at the first character without another tap, so the 2 replaces the A and
        // the rest of the code stays.
        _host.Stage.Input.Type("2");
        _host.Step();
        Assert.Equal("2BCDEF", CodeBox().Text);

        CodeBox CodeBox() => _host.Stage.Scenes.FindFirst<PwFHomeMenu>()!.Node.GetBelow<CodeBox>()!;
    }

    [Fact]
    public void A_lost_connection_is_not_blamed_on_the_friend()
    {
        var rooms = Get<IPwFService>();
        _host.Do(() =>
        {
            // This search times out sooner than the room's own. Only one search runs at a time.
            Get<MatchmakingManager>().WaitForFriend(seconds: 2);
            rooms.PayWithFree();
        });
        // A room code shows that the room was created while the connection still worked, so the
        // loss falls into the wait for the friend.
        _host.Await(() => !string.IsNullOrEmpty(rooms.RoomCode));
        Get<CloudConditions>().IsOffline = true;
        // Waits for any popup, not just the expected one, so that a wrong one fails the comparison
        // below and is named there.
        _host.Await(() => Get<UIService>().CurrentPopup != PopupMenu.None);
        Assert.Equal(PopupMenu.PwfConnectionError, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void A_room_that_cannot_be_created_without_a_connection_is_not_called_taken()
    {
        // The connection is cut before the room is requested, so here the creation itself fails,
        // not the wait that follows it.
        Get<CloudConditions>().IsOffline = true;
        _host.Do(Get<IPwFService>().OpenRoom);
        _host.Await(() => Get<UIService>().CurrentPopup != PopupMenu.None);
        Assert.Equal(PopupMenu.PwfConnectionError, Get<UIService>().CurrentPopup);
    }

    /// <summary>
    /// Can be used only while the terms are not yet accepted, because it requires the dialog to
    /// open.
    /// </summary>
    private void PressPlay()
    {
        _host.Run(_host.Stage.Scenes.FindFirst<PvPMenu>()!.OnTapAsync);
        _host.Run(1);
        Assert.NotNull(DialogNode);
    }
}
