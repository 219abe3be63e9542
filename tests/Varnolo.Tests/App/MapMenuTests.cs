/*
 * Runs the complete game without a screen and checks how the map reacts to chests, wins and
 * popups. The constructor starts the game over a temporary folder; a test then sets the progress
 * with OpenMap or MarkIntroductionsAsSeen, and drives services and taps while the host advances
 * the stage. Win brings the next level to an outcome, after which OpenMapOrStartNextLevel
 * continues from there. Because the folder outlives the host, a test can dispose the host and call
 * Start again to see what was saved.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Payments;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Ui.Map;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using static Gallery.RunningGame;

namespace Varnolo.Tests.App;

/// <summary>Tests the map as part of the complete game.</summary>
public sealed class MapMenuTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private HeadlessHost _host = null!;

    public MapMenuTests() => Start();

    private void Start()
    {
        // The options are static and must be set before the game is built. Dispose puts the
        // defaults back for later tests.
        GameOptions.Current = new(GameMenu.None);
        _host = new(dataFolder: _folder);
        _host.Stage.Scenes.Show("Game", Game.Build());
        _host.Await(() => HasMenus(_host));
        _host.Run(() => Task.WhenAll(Get<PlayerProfileLoader>().Initialize(), Get<GameEvent>().Initialize(), Get<IBoardGameService>().Initialize()));
    }

    /// <summary>
    /// Looked up on each access, so that after a restart it belongs to the new game and not to the
    /// disposed one. The same holds for Map.
    /// </summary>
    private SagaProgression Progress => Get<SaveGameManager>().MainSagaProgression;

    private MapDisplay Map => _host.Stage.Scenes.FindFirst<MapDisplay>()!;

    public void Dispose()
    {
        // The host goes before its folder is deleted, because it works on the files in there.
        _host.Dispose();
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }

    [Fact]
    public void A_boss_chest_opens_once_and_unlocks_the_next_level()
    {
        OpenMap(nextLevel: 11);
        Assert.Equal(NodeLook.Locked, Map.NodeOn(11)!.Graphics.Look);

        Map.References.OpenChest(10);
        // The repeated call must change nothing: the next boss chest moves from 10 to 20 once, and
        // chest 20 stays locked.
        Map.References.OpenChest(10);
        Assert.Equal(20, Progress.NextBossChest);
        var nodes = Get<ISagaService>().MainSaga.NodeManager;
        Assert.True(nodes.IsBossChestUnlocked(10));
        Assert.False(nodes.IsBossChestUnlocked(20));
        Get<GachaManager>().CompleteChest();
        Assert.Equal(NodeLook.Unlocked, Map.NodeOn(11)!.Graphics.Look);

        _host.Run(3);
        Map.NodeOn(11)!.OnNodeTap();
        _host.Run(1);
        // Tapping the node may start the match directly or offer it in the popup first; both prove
        // that the level is open.
        Assert.True(Get<IBoardGameService>().IsMatchRunning || Get<UIService>().CurrentPopup == PopupMenu.PreMatch);
    }

    [Fact]
    public void Winning_marks_the_level_as_completed_and_unlocks_the_next()
    {
        OpenMap(nextLevel: 8);
        Win();

        // Created after Win, so that it covers just the way back to the map and the change of the
        // nodes.
        using var errors = new ErrorLog();
        Get<GameEvent>().OpenMapOrStartNextLevel();
        _host.Run(6);
        Assert.Equal(GameMenu.Saga, Get<UIService>().CurrentMenu);
        Assert.Equal(9, Progress.NextLevel);
        Assert.Equal(NodeLook.Completed, Map.NodeOn(8)!.Graphics.Look);
        Assert.Equal(NodeLook.Unlocked, Map.NodeOn(9)!.Graphics.Look);
        Assert.Null(Map.NodeOn(8)!.Graphics.PreviousLook);
        Assert.Equal(MapPositions.FaceOf(new(9, false)), Map.Face.AnchoredPosition);
        Assert.Empty(errors.Errors);
    }

    [Theory]
    [InlineData(false, PopupMenu.PreMatch)]
    [InlineData(true, PopupMenu.None)]
    public void The_next_match_is_not_offered_while_a_star_chest_is_full(bool isFull, PopupMenu popup)
    {
        OpenMap(nextLevel: 8);
        var player = Get<CharacterManager>().Player;
        player.AddMultiWare(Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>("perk_take_ball_item")!.OfAmount(1));
        // Without this tag the avatar setup can come up on the map, as in the test of popups
        // during a chest opening, and would be mistaken for the popup checked here.
        player.AddMigrationTag(PlayerProfile.HasFaceTag);
        player.RememberOpenedStarChest();
        Win();
        // Set after Win, so that stars earned by the win don't matter: the chest is either empty
        // or exactly at the number that opens it.
        player.Stars = isFull ? Get<GachaManager>().UnlockStars : 0;
        Get<GameEvent>().OpenMapOrStartNextLevel();
        _host.Run(8);
        Assert.Equal(popup, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void The_large_map_button_opens_a_full_star_chest_before_starting_a_level()
    {
        OpenMap(nextLevel: 8);
        var player = Get<CharacterManager>().Player;
        player.AddMigrationTag(PlayerProfile.HasFaceTag);
        player.RememberOpenedStarChest();
        player.Stars = Get<GachaManager>().UnlockStars;
        _host.Run(1);
        // The first tap spends the stars on the chest and starts no match. Once the opening is cut
        // short, the same button starts the level.
        _host.Tap(Map.Marker.ButtonNode);
        Assert.Equal(0, player.Stars);
        Assert.True(UIManager.Instance!.GachaBoxOpenDisplay!.IsShowingGachaBoxOpening);
        _host.Do(() => UIManager.Instance!.GachaBoxOpenDisplay!.CutShort());
        _host.Run(1);
        _host.Tap(Map.Marker.ButtonNode);
        _host.Await(() => Get<IBoardGameService>().IsMatchRunning);
    }

    /// <summary>Invitation popups appear neither shortly before a rating request, such as the one after level 40, nor shortly after it.</summary>
    [Theory]
    [InlineData(22, false, true)]
    [InlineData(22, true, false)]
    [InlineData(39, false, false)]
    public void Invitation_popups_and_rating_requests_are_several_levels_apart(int nextLevel, bool wasAsked, bool isInvited)
    {
        // At level 22 the request after level 40 is far off, so the invitation appears. If a
        // rating was requested at level 18, four levels earlier, it doesn't, and neither does it
        // at level 39, just before the request.
        MarkIntroductionsAsSeen(nextLevel);
        if (wasAsked)
        {
            Get<IRatingService>().TryRequestRating(18, null);
            _host.Await(() => Get<UIService>().CurrentPopup == PopupMenu.RateUs);
            _host.Run(1);
            _host.Do(Get<IRatingService>().CancelRating);
            _host.Run(1);
        }
        Assert.Equal(isInvited, Get<MapPopups>().ShowNextPopup());
    }

    [Fact]
    public void Players_stuck_before_a_rating_request_still_get_invitation_popups()
    {
        MarkIntroductionsAsSeen(nextLevel: 40);
        Assert.False(Get<MapPopups>().ShowNextPopup());
        // Three matches without a star on level 40 make the player count as stuck, which lifts the
        // block seen in the line above.
        for (var match = 0; match < 3; match++) Get<PlayerState>().CountMatch(40, stars: 0);
        Assert.True(Get<MapPopups>().ShowNextPopup());
    }

    [Fact]
    public void An_invitation_popup_closed_before_it_was_seen_returns_after_the_next_level()
    {
        MarkIntroductionsAsSeen(nextLevel: 22);
        var screens = Get<UIService>();
        // The settings popup is already open when the invitation is requested. ShowNextPopup still
        // returns true, but CloseAllPopups removes both before the player could see the
        // invitation.
        screens.ShowPopup(PopupMenu.SettingsPopup);
        Assert.True(Get<MapPopups>().ShowNextPopup());
        screens.CloseAllPopups();
        _host.Run(2);
        Get<MapPopups>().CountLevel();
        Assert.True(Get<MapPopups>().ShowNextPopup());
    }

    [Fact]
    public void Popups_on_the_map_wait_until_the_chest_opening_has_ended()
    {
        OpenMap(nextLevel: 8);
        Win();
        Get<GameEvent>().OpenMapOrStartNextLevel();
        _host.Run(1);
        Get<GachaManager>().OpenChest(Get<IChestConfigProvider>().GetDefault());
        _host.Run(5);
        Assert.Equal(PopupMenu.None, Get<UIService>().CurrentPopup);

        _host.Do(() => UIManager.Instance!.GachaBoxOpenDisplay!.CutShort());
        _host.Run(3);
        // The avatar setup is due because this player has no HasFaceTag. It was held back by the
        // chest, not dropped.
        Assert.Equal(PopupMenu.AvatarSetup, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void A_late_payment_notice_waits_until_the_chest_opening_has_ended()
    {
        OpenMap(nextLevel: 8);
        Get<GachaManager>().OpenChest(Get<IChestConfigProvider>().GetDefault());
        _host.Do(() => Get<IPaymentNotices>().ShowDeliveredItems(new([new(RewardItemType.Gem, WalletConst.GemID, 100)])));
        _host.Run(2);
        Assert.False(Dialog.IsOpen);

        _host.Do(() => UIManager.Instance!.GachaBoxOpenDisplay!.CutShort());
        _host.Await(() => Dialog.IsOpen);
    }

    [Fact]
    public void Closing_the_game_while_a_chest_opens_does_not_lose_its_boost()
    {
        OpenMap(nextLevel: 11);
        Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Map.References.OpenChest(10);
        _host.Run(1);
        // The game closes without CompleteChest having been called, so the boost found after the
        // restart must come from the saved state.
        _host.Dispose();
        Start();
        var player = Get<CharacterManager>().Player;
        Assert.Equal(["boost_incinerate"], player.Loadout.EquippedBoosts.Where(player.HasPowerupAvailable).Select(static boost => boost.ID));
        Get<UIService>().GoToMenu(GameMenu.Saga);
        _host.Run(3);
        Assert.Equal(PopupMenu.BoosterIntro, Get<UIService>().CurrentPopup);
    }

    private void Win()
    {
        var flow = Get<GameEvent>();
        flow.StartNextLevel();
        // The signal is emitted again on each pass until an outcome exists, as a single one could
        // come before the match is ready for it. This relies on LastOutcome being null when the
        // loop begins.
        _host.RunUntil(() =>
        {
            Get<ISignalService>().Emit(new VictorySignal { IsWin = true });
            return flow.LastOutcome != null;
        }, withinSeconds: 120);
        _host.Run(2);
    }

    /// <summary>Marks all introductions as seen, so that only events and offers remain.</summary>
    private void MarkIntroductionsAsSeen(int nextLevel)
    {
        foreach (var unlock in (string[])["playWithFriendsUnlock", "pvpUnlocked"]) Get<IProgressDataProvider>().PlayerCompletedABoardRuleTutorial(unlock);
        Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Progress.NextLevel = nextLevel;
        // Beyond all levels used with this method, so that no boss chest stands in the way.
        Progress.NextBossChest = 50;
    }

    private void OpenMap(int nextLevel)
    {
        // For nextLevel 8, levels 1 to 7 get a state. The next boss chest is 10 in any case, which
        // is why node 11 starts out locked when nextLevel is 11.
        for (var level = 1; level < nextLevel; level++) Progress.LevelStates.Add(new(level, 2));
        Progress.NextLevel = nextLevel;
        Progress.NextBossChest = 10;
        Get<UIService>().GoToMenu(GameMenu.Saga);
        _host.Run(2);
    }
}
