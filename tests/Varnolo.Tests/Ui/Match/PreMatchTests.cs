/*
 * Opens levels through the saga service and checks the way from the level popup to the running
 * match, including hasty taps, level goals, buying boosts and quitting. Most tests give the player
 * items, call Open, which returns once the popup accepts taps, and then tap its MainButton. Settle
 * waits until the match is ready for the player's move, while Run and Step advance the game by a
 * set amount to catch it halfway through a transition.
 */
using Stagix;
using Varnolo.Boards;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Tutorial;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Match.PreMatch;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Match;

/// <summary>Tests starting a match from its level on the map.</summary>
public sealed class PreMatchTests : IDisposable
{
    private readonly MatchScreen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void Two_taps_on_play_start_one_match_and_cost_one_life()
    {
        _screen.GiveItems("boost_incinerate_item", 2);
        Open(12);
        // Counted while the popup is open, so the single life that starting costs is the only
        // difference.
        var lives = _screen.Get<Lives>().Count;
        var playButton = Popup.Node.GetBelow<MainButton>()!;
        _screen.Host.Tap(playButton.Node);
        _screen.Host.Tap(playButton.Node);
        _screen.Settle();
        Assert.Single(_screen.ShownMoves, static move => move.MoveType == MoveType.StartMatch);
        Assert.Equal(lives - 1, _screen.Get<Lives>().Count);
        Assert.Equal(PopupMenu.None, _screen.Get<UIService>().CurrentPopup);
        // Starting a match brings both items along without using them up. The player owns no swap,
        // so its button exists but is inactive; Button also finds inactive ones.
        Assert.Equal(2, _screen.Button(BoostType.Incinerate).StateData.InventoryCount);
        Assert.False(_screen.Button(BoostType.Swap).Node.Active);
    }

    [Fact]
    public void A_popup_without_content_closes_by_itself()
    {
        var ui = _screen.Get<UIService>();
        // Showing the popup directly, without opening a level, leaves it without content. The test
        // first waits for it to appear, because CurrentPopup is None before that as well.
        ui.ShowPopup(PopupMenu.PreMatch);
        _screen.Host.RunUntil(() => ui.CurrentPopup == PopupMenu.PreMatch, withinSeconds: 2);
        _screen.Host.RunUntil(() => ui.CurrentPopup == PopupMenu.None, withinSeconds: 2);
    }

    [Fact]
    public void A_double_click_on_play_does_not_skip_the_level_goal()
    {
        _screen.GiveItems("boost_incinerate_item", 2);
        _screen.Host.Run(_screen.Get<TutorialService>().AwaitScene);
        Open(61);
        var playButton = Popup.Node.GetBelow<MainButton>()!.Node;
        _screen.Host.Tap(playButton);
        // Eight steps are enough for the first tap to take effect, so the second one arrives when
        // the goal may already be on screen and must not dismiss it.
        _screen.Host.Step(8);
        _screen.Host.Tap(playButton);
        Assert.NotNull(_screen.Get<TutorialService>().GetCurrentGoal());
    }

    [Fact]
    public void The_bars_of_the_map_disappear_before_a_level_goal()
    {
        _screen.GiveItems("boost_incinerate_item", 2);
        _screen.Host.Run(_screen.Get<TutorialService>().AwaitScene);
        _screen.Get<UIService>().GoToMenu(GameMenu.Saga);
        _screen.Host.Run(1);
        _screen.Get<UIService>().ShowMenuBars();
        Open(61);
        var bar = _screen.Host.Stage.Scenes.FindFirst<NavigationBar>()!;
        // Makes sure that the bars were visible at first, or their absence at the end would prove
        // nothing.
        Assert.True(bar.IsShowing);
        _screen.Host.Tap(Popup.Node.GetBelow<MainButton>()!.Node);
        _screen.Host.Run(1);
        Assert.NotNull(_screen.Get<TutorialService>().GetCurrentGoal());
        Assert.False(bar.IsShowing);
    }

    [Fact]
    public void The_board_is_already_uncovered_while_the_level_popup_closes()
    {
        _screen.GiveItems("boost_incinerate_item", 2);
        Open(12);
        _screen.Host.Tap(Popup.Node.GetBelow<MainButton>()!.Node);
        var scenes = _screen.Host.Stage.Scenes;
        _screen.Host.RunUntil(() => scenes.FindFirst<BoardSkin>() != null);
        // The popup must still be visible when the board appears, or there would be no overlap to
        // test. The lid is checked before each step, starting with the first moment at which the
        // board is found.
        Assert.True(Popup.Content!.Active);
        for (var frame = 0; frame < 60; frame++)
        {
            Assert.False(scenes.FindFirst<BoardSkin>()!.Lid.Node.Active);
            _screen.Host.Step();
        }
        Assert.False(Popup.Content!.Active);
    }

    /// <summary>
    /// The count shows whether the purchase was added to what was left: 1 + 4 = 5 if the first
    /// boost is still there, and 0 + 4 = 4 if it was used up.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_buying_boosts_the_popup_for_the_same_level_reopens(bool isUsedUp)
    {
        _screen.GiveItems("boost_incinerate_item", 1);
        if (isUsedUp)
        {
            var player = _screen.Get<CharacterManager>().Player;
            // Receiving the item has already equipped it; Single would throw otherwise.
            var boost = player.Loadout.EquippedBoosts.Single();
            player.ConsumePowerup(boost);
            _screen.Get<InventoryManager>().RemoveBoost(boost);
            _screen.GiveItems("perk_take_ball_item", 1);
            _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        }
        Open(20);
        _screen.Host.Tap(Popup.Node.AllBelow<BoostSlot>().First(static slot => slot.EmptyText.Equals(BoostKind.Find("boost_incinerate")!.Title)).Node);
        _screen.AwaitPopup<BoosterPurchasePopup>(PopupMenu.BoosterPurchasePopup);
        _screen.GiveItems("boost_incinerate_item", 4);
        // Only the purchase popup is closed here. The level popup has to come back by itself,
        // without another call to Open.
        _screen.Host.Stage.Input.GoBack();
        _screen.AwaitPopup<PreMatchPopup>(PopupMenu.PreMatch);
        Assert.Equal(isUsedUp ? 4 : 5, Boost.Count);
    }

    [Fact]
    public void Quitting_and_closing_the_window_ask_for_confirmation_first()
    {
        // This player has been given no items, and the match starts without a tap on play.
        _screen.Get<ISagaService>().SagaNodeOpened(12);
        _screen.Settle();
        var stage = _screen.Host.Stage;
        var game = _screen.Get<IBoardGameService>();
        var pause = stage.Scenes.FindFirst<Pause>()!;
        pause.ToggleDropDownMenu();
        _screen.Host.Run(1);
        var quitButton = FindButton("QUIT");
        _screen.Host.Tap(quitButton);
        _screen.Host.Tap(FindButton("PLAY ON"));
        // PLAY ON appears within 60 units of the height of the tapped QUIT, so a double click
        // there lands on the harmless answer. The comparison comes before the next Run, while the
        // label is still active.
        Assert.Equal(quitButton.Rect.Center.Y, FindButton("PLAY ON").Rect.Center.Y, 60f);
        _screen.Host.Run(1);
        Assert.True(game.IsMatchRunning);

        // The settings must not cover the quit confirmation.
        _screen.Get<UIService>().ShowPopup(PopupMenu.SettingsPopup);
        _screen.Host.Run(1);
        stage.Close();
        // Holding Alt+F4 closes the window repeatedly.
        stage.Close();
        _screen.Host.Run(1);
        Assert.False(stage.IsQuitting);
        // Both effects are checked without running the game any further, so the tap itself must
        // end the match and quit.
        _screen.Host.Tap(FindButton("QUIT"));
        Assert.False(game.IsMatchRunning);
        Assert.True(stage.IsQuitting);

        // Searches anew at each call, because the visible labels change. First throws if the text
        // isn't on screen, so each lookup is also a check.
        Stagenode FindButton(string text) => pause.Node.AllBelow<Label>().First(label => label.Text == text && label.Node.ActiveInTree).Node;
    }

    [Fact]
    public void Quitting_during_the_winning_move_still_wins_the_match()
    {
        // In the default layout, pit 2 holds 4 stones and the player's store 3. Sowing them into
        // 3, 4, 5 and the store makes 4, the target, so this one move wins. Half a second later
        // the move is still being shown when the player quits.
        _screen.Start(playerBoosts: 0, opponentBoosts: -1, target: 4);
        _screen.Tap(2);
        _screen.Host.Run(.5f);
        _screen.Host.Stage.Scenes.FindFirst<Pause>()!.OnEventTapQuitGame();
        _screen.Settle();
        Assert.True(_screen.Core.LastGameMatchData.IsWinner(MatchScreen.Me));
    }

    /// <summary>
    /// Can still be read after the popup has closed, when only its Content is inactive.
    /// </summary>
    private PreMatchPopup Popup => _screen.Popup<PreMatchPopup>();

    /// <summary>
    /// Skips empty slots, and throws if no slot holds a boost.
    /// </summary>
    private BoostSlot Boost => Popup.Node.AllBelow<BoostSlot>().First(static slot => slot.Boost != null);

    /// <summary>
    /// Needs a player with something to choose from, or the level may start without the popup and
    /// the wait would fail.
    /// </summary>
    private void Open(int level)
    {
        _screen.Host.Run(_screen.Get<ISagaService>().Initialize);
        _screen.Get<ISagaService>().SagaNodeOpened(level);
        _screen.AwaitPopup<PreMatchPopup>(PopupMenu.PreMatch);
    }
}
