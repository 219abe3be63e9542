/*
 * Plays levels in the complete game on a headless stage and checks results screens, gems, lives
 * and chests. Start builds a game on the test's data folder, and calling it again first saves and
 * closes the running one, which is how a test acts out a player who leaves and returns. EndMatch
 * then forces an outcome and returns the results view, whose handlers are run through Press or
 * reached by real taps at screen positions. AwaitLevel or IsPlaying confirms that the next match
 * is on the board.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.StandIns;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;
using static Gallery.RunningGame;

namespace Varnolo.Tests.Ui.Results;

/// <summary>Tests won and lost levels in the running game, from the end of the match to the next level.</summary>
public sealed class ResultsTests : IDisposable
{
    /// <summary>
    /// The folder outlives each host, so a game started later in the same test finds the progress
    /// of the one before.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// Null before the first Start and after CloseGame, so Host may be used only between the two.
    /// </summary>
    private HeadlessHost? _host;

    private HeadlessHost Host => _host!;
    /// <summary>
    /// These services are looked up at each use instead of being stored, so they follow the game
    /// that the latest Start built.
    /// </summary>
    private GameEvent Flow => Get<GameEvent>();
    private PlayerState State => Get<PlayerState>();
    private int Gems => Get<IWalletDataProvider>().GetAmount(WalletConst.GemID);

    [Fact]
    public void The_first_two_wins_show_a_tutorial_screen_before_the_next_level()
    {
        using var errors = new ErrorLog();
        Start();
        foreach (var nextLevel in new[] { 2, 3 })
        {
            var victory = EndMatch<VictoryTutorial>(isWon: true);
            // The progress has to advance as soon as the results appear, before the reward is
            // claimed: after winning level 1 it is already 2.
            Assert.Equal(nextLevel, State.NextLevel);
            Press(victory.OnTapClaim);
            Press(victory.OnTapClaim);
            Host.Await(() => IsPlaying(nextLevel));
        }
        // EndMatch checks the exact type of the view, so the third win has to show the normal
        // results and not the tutorial.
        EndMatch<VictoryPvE>(isWon: true);
        // The test requests a victory every frame, and most of these requests are refused.
        Assert.All(errors.Errors, static line => Assert.Contains("victory cheat", line));
    }

    [Fact]
    public void The_gems_of_a_level_are_paid_once_even_if_the_player_leaves()
    {
        Start(level: 5);
        var gems = Gems;
        var victory = EndMatch<VictoryPvE>(isWon: true);
        // Reaching the results pays nothing yet. The gems come with the first press of the next
        // button, and the second press must not add another 5.
        Assert.Equal(gems, Gems);
        Press(victory.OnNextButtonPressed);
        Press(victory.OnNextButtonPressed);
        Assert.Equal(gems + 5, Gems);
        Host.Await(() => IsPlaying(6));

        // Players who leave without tapping get the gems at the next start, and only once.
        EndMatch<VictoryPvE>(isWon: true);
        // The total is gems + 5 after the first win. The win of level 6 was left without a tap, so
        // the first start raises it to gems + 10, and the second start must find the same total.
        for (var start = 0; start < 2; start++)
        {
            Start(level: null);
            Host.Await(() => Gems == gems + 10);
        }
    }

    [Fact]
    public void Closing_the_game_during_the_winning_move_still_wins_the_level()
    {
        Start(level: 13);
        // Lives are counted during the match, when the one for this level has already been taken.
        // The win gives it back, so the count after the restart is lives + 1.
        var (gems, lives) = (Gems, Get<Lives>().Count);
        // The move is tried again on every frame until it is accepted. LastOutcome is still null
        // afterwards, which proves that the game closes before the match has ended.
        Host.Await(TrySowToVictory);
        Assert.Null(Flow.LastOutcome);
        Start(level: null);
        Assert.Equal(14, State.NextLevel);
        Assert.Equal(lives + 1, Get<Lives>().Count);
        Host.Await(() => Gems == gems + 5);
    }

    [Fact]
    public void The_window_closes_without_a_question_while_the_victory_is_announced()
    {
        Start(level: 13);
        var gems = Gems;
        Host.Await(TrySowToVictory);
        // This animator state lies between the winning move and the results screen. Closing has to
        // set IsQuitting straight away here, and the level, its rank and its gems must all be
        // there after the restart.
        Host.Await(() => Host.Stage.Scenes.FindFirst<BoardSkin>()!.Animator.CurrentState == BoardSkin.PlayerWonState);
        Host.Stage.Close();
        Assert.True(Host.Stage.IsQuitting);
        Start(level: null);
        Assert.Equal(14, State.NextLevel);
        Assert.True(State.GetRank(13) > 0);
        Host.Await(() => Gems == gems + 5);
    }

    [Fact]
    public void Taps_during_the_results_animation_speed_it_up_but_press_no_buttons()
    {
        Start(level: 5);
        // The view is returned while its animation is still running, because the taps during the
        // animation are what is tested.
        var victory = EndMatch<VictoryPvE>(isWon: true, waitsUntilSettled: false);
        Host.Run(.2f);
        var nextButton = victory.Node.Find("Results/Panel/Foot/Buttons")!;
        // This point lies on the next button, as the last tap shows by starting level 6. The first
        // tap brings the buttons up without settling the view.
        Host.Tap(0, -470);
        Host.Run(.25f);
        Assert.True(nextButton.Active);
        Assert.False(victory.IsSettled);
        // The button is now visible under the tap, but the tap may only settle the view. The menu
        // must still be GameOver .4 seconds later.
        Host.Tap(0, -470);
        Host.Run(.4f);
        Assert.True(victory.IsSettled);
        Assert.Equal(GameMenu.GameOver, Get<UIService>().CurrentMenu);
        Host.Tap(0, -470);
        Host.Await(() => IsPlaying(6));
    }

    [Fact]
    public void Results_stay_in_place_when_the_window_changes_its_shape()
    {
        Start(level: 5);
        Host.Stage.View.Resize(1280, 720);
        var panel = EndMatch<VictoryPvE>(isWon: true).Node.Find("Results/Panel")!;
        var place = panel.WorldPosition;
        Host.Stage.View.Resize(540, 960);
        // A frame after each resize lets the layout react. The panel has to return to exactly the
        // same place after going from wide to tall and back.
        Host.Step();
        Host.Stage.View.Resize(1280, 720);
        Host.Step();
        Assert.Equal(place, panel.WorldPosition);
    }

    /// <summary>The REMATCH button appears where the lowest pit was, so the player may still be tapping there.</summary>
    [Fact]
    public void Taps_left_over_from_the_match_do_not_start_a_rematch()
    {
        Start(level: 5);
        EndMatch<VictoryPvE>(isWon: true);
        // The finished level has its own results view. It is cleared so that the other view, which
        // is not active yet, can be entered and filled by hand.
        Host.Stage.Scenes.FindFirst<GameOverMenu>()!.Clear();
        var results = Host.Stage.Scenes.FindFirst<VictoryPwF>(onlyActive: false)!;
        results.EnterState();
        results.PopulateGameResults(new PvPResultsData(true));
        // Four taps take about .9 seconds, and all of them must be ignored. The fifth one starts
        // the rematch.
        for (var tap = 0; tap < 4; tap++) Tap();
        Assert.Equal(GameMenu.GameOver, Get<UIService>().CurrentMenu);
        Tap();
        Host.Await(() => Get<UIService>().CurrentMenu == GameMenu.PwFJoinMatchmaking);

        void Tap()
        {
            Host.Tap(0, -400);
            // The test entered this state itself, so it also calls UpdateState on each frame, for
            // .22 seconds of stage time after a tap.
            for (var end = Host.Stage.Clock.Time + .22; Host.Stage.Clock.Time < end; Host.Step()) results.UpdateState();
        }
    }

    /// <summary>TRY AGAIN appears there too, and behind the price of more lives. Leaving the new match would cost a life.</summary>
    [Fact]
    public void Taps_left_over_from_a_lost_level_or_from_buying_lives_do_not_start_another_try()
    {
        Start(level: 7);
        var lives = Get<Lives>();
        // These gems cover the lives that are bought further down, which cost 40.
        Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, 40);
        EndMatch<DefeatPvE>(isWon: false, waitsUntilSettled: false);
        // Six taps at intervals of .3 seconds cover the first 1.8 seconds of the results. They
        // must neither open a popup nor leave the screen.
        Tap(times: 6);
        Assert.Equal(PopupMenu.None, Get<UIService>().CurrentPopup);
        Assert.Equal(GameMenu.GameOver, Get<UIService>().CurrentMenu);

        while (lives.HasLives) lives.Spend();
        // The lives are used up by now. After a second without taps the next one counts, and it
        // opens the popup for lives instead of a match.
        Host.Run(1);
        Tap(times: 1);
        Host.Await(() => Host.Stage.Scenes.FindFirst<OutOfLivesPopup>() is { IsShowing: true, IgnoresInput: false });
        // The popup also needs a moment without taps before a tap at the same point buys the
        // lives.
        Host.Run(1);
        Tap(times: 1);
        Host.Await(() => lives.HasLives && Get<UIService>().CurrentPopup == PopupMenu.None);
        // Closing the popup uncovers TRY AGAIN under the player's finger. Another 1.5 seconds of
        // tapping must not start a match, while a single tap after a pause does.
        Tap(times: 5);
        Assert.Equal(GameMenu.GameOver, Get<UIService>().CurrentMenu);
        Host.Run(1);
        Tap(times: 1);
        AwaitLevel(7);

        void Tap(int times)
        {
            for (var tap = 0; tap < times; tap++)
            {
                Host.Tap(-136, -450);
                Host.Run(.3f);
            }
        }
    }

    [Fact]
    public void A_lost_level_can_be_tried_again()
    {
        Start(level: 7);
        var lives = Get<Lives>().Count;
        var defeat = EndMatch<DefeatPvE>(isWon: false);
        // The life was taken when the level began, so losing leaves the count as it was and no
        // life stays reserved.
        Assert.Equal(lives, Get<Lives>().Count);
        Assert.Equal(0, Get<Lives>().SagaLives!.ReservedLives);
        Press(defeat.OnReplayButtonPressed);
        // The second press stands for a double tap. Only one life may be taken for the new try,
        // hence lives - 1.
        Press(defeat.OnReplayButtonPressed);
        AwaitLevel(7);
        Assert.Equal(lives - 1, Get<Lives>().Count);
    }

    [Fact]
    public void A_level_begun_with_infinite_lives_is_free_even_after_they_expire()
    {
        Start(level: 7);
        var lives = Get<Lives>();
        var defeat = EndMatch<DefeatPvE>(isWon: false);
        Assert.Equal(1, CountLostHearts());
        Press(defeat.OnHomeButtonPressed);
        Host.Await(() => Get<UIService>() is { CurrentMenu: GameMenu.Saga, IsMenuTransitioning: false });
        var livesBefore = lives.Count;
        // The infinite time has to be running before the level starts, because the start decides
        // whether the level costs a life.
        lives.ActivateInfiniteFor(TimeSpan.FromMinutes(30));
        Flow.StartNextLevel();
        AwaitLevel(7);
        // This ends the infinite time in the middle of the match. The loss must still be free,
        // with no life taken and no heart shown as lost.
        lives.SagaLives!.InfiniteLivesEnd = 0;
        EndMatch<DefeatPvE>(isWon: false);
        Assert.Equal(livesBefore, lives.Count);
        Assert.Equal(0, CountLostHearts());

        // A lost heart is recognized by its child node named "Lost". The results show one after a
        // paid loss and none after a free one.
        int CountLostHearts() => defeat.Node.GetBelow<LivesLine>()!.Node.Find("Hearts")!.Children.Count(static life => life.Find("Lost") != null);
    }

    [Theory]
    [InlineData(AdOutcome.Completed)]
    [InlineData(AdOutcome.Skipped)]
    public void The_bonus_meter_pays_only_once_whatever_is_pressed(AdOutcome outcome)
    {
        Start(level: 13);
        Get<AdManager>().BeginNow();
        // The answer is chosen before the match ends, so it is in place when stopping the pointer
        // asks for the advert.
        Get<StandInAnswers>().Advert = outcome;
        var gems = Gems;
        var victory = EndMatch<VictoryPvE>(isWon: true);
        // The two stops and the next button compete for the same reward. The presses after the
        // payment, and the half second that follows, would reveal a second one.
        Press(victory.OnTapStopPointer);
        Press(victory.OnTapStopPointer);
        Press(victory.OnNextButtonPressed);
        Host.Await(() => Gems > gems);
        Press(victory.OnTapStopPointer);
        Press(victory.OnNextButtonPressed);
        Host.Run(.5f);
        // The level is worth 5 gems. A completed advert multiplies them by 1, 2, 3 or 5, depending
        // on where the pointer stops, while a skipped advert leaves 5.
        Assert.Contains(Gems - gems, outcome == AdOutcome.Completed ? [5, 10, 15, 25] : new[] { 5 });
    }

    [Fact]
    public void The_bonus_meter_shows_no_advert_when_there_is_no_bonus()
    {
        Start(level: 13);
        Get<AdManager>().BeginNow();
        var gems = Gems;
        var victory = EndMatch<VictoryPvE>(isWon: true);
        var meter = victory.Node.GetBelow<SwingMeterGame>()!;
        // Waits until the pointer is at a place where the multiplied value equals the plain gems,
        // so stopping it there brings no bonus. The 5 gems are then paid without a rewarded advert
        // being counted.
        Host.Await(() => meter.MultipliedValue == meter.Gems);
        Press(victory.OnTapStopPointer);
        Host.Await(() => Gems > gems);
        Assert.Equal(gems + 5, Gems);
        Assert.Equal(0, Get<SaveGameManager>().InterstitialAdsData.RewardedAdShownCount);
        // Both players stay visible when the meter makes room for the score.
        Host.Await(() => !meter.Node.ActiveInTree);
        Assert.Equal(2, victory.Node.AllBelow<AvatarFrame>().Count(static frame => frame.Node.ActiveInTree));
    }

    [Fact]
    public void A_boss_pays_extra_gems_only_once()
    {
        Start(level: 10);
        var gems = Gems;
        Press(EndMatch<VictoryPvE>(isWon: true).OnNextButtonPressed);
        // The level pays 5 gems and the boss another 20, both by the time the press returns.
        Assert.Equal(gems + 5 + 20, Gems);
        // Challenging the same character replays level 10. The total must stay at gems + 25, so
        // the replay adds neither amount.
        Flow.ChallengeCharacter(Get<ISagaService>().GetLevelCharacterProfile(10));
        Host.Await(() => IsPlaying(10));
        Press(EndMatch<VictoryPvE>(isWon: true).OnNextButtonPressed);
        Assert.Equal(gems + 5 + 20, Gems);
    }

    [Fact]
    public void The_star_chest_fills_as_stars_arrive_and_opens_with_a_tap()
    {
        Start(level: null);
        var chests = Get<GachaManager>();
        var ui = Get<UIService>();
        var gems = Gems;
        // No match is played here, so the test itself shows the top panel and activates the bar
        // that a results screen would use.
        ui.SetTopPanel(TopBarState.WalletBar);
        Host.Run(.1f);
        var bar = Host.Stage.Scenes.FindFirst<OrbBarView>(onlyActive: false)!;
        bar.Node.Active = true;
        Host.Run(.1f);
        var progress = bar.Node.AllBelow<ProgressBar>().Single();
        // Adding stars to the manager only raises the stored number. The bar moves when a star
        // arrives, and a star of rank Superb moves it by 4 at once.
        chests.AddStars(4);
        var specialStar = new Star { Rank = Rank.Superb, Filled = new("Filled") };
        bar.SetUpStars([specialStar]);
        Press(() => bar.AddStar(specialStar));
        Assert.Equal(4, progress.Value);
        // Now 4 + 5 = 9 stars are stored, but one arrival moves the bar only to 5. Twelve more
        // arrivals must stop at 9.
        chests.AddStars(5);
        Press(bar.StarArrived);
        Assert.Equal(5, progress.Value);
        for (var star = 0; star < 12; star++) Press(bar.StarArrived);
        Assert.Equal(9, progress.Value);

        Press(bar.OnTapOrb);
        // The second tap must not open another chest. The bar is empty with its next goal, and the
        // final total has grown by only one payment of 30.
        Press(bar.OnTapOrb);
        Assert.Equal(0, progress.Value);
        Assert.Equal(GachaManager.StarBoxStars, progress.Goal);
        var chestDisplay = Host.Stage.Scenes.FindFirst<GachaBoxOpenDisplay>()!;
        // In a wide window, a tap beside the canvas counts too.
        Host.Stage.View.Resize(1280, 720);
        Host.RunUntil(() =>
        {
            Host.Tap(-1600, 0);
            return !chestDisplay.IsShowingGachaBoxOpening;
        });
        Assert.Equal(gems + 30, Gems);
    }

    [Fact]
    public void A_chest_shows_every_card_even_with_fast_taps_and_pays_once()
    {
        Start(level: 12);
        var chests = Get<GachaManager>();
        var gems = Gems;
        var chestDisplay = Host.Stage.Scenes.FindFirst<GachaBoxOpenDisplay>()!;
        // The second argument is not the amount of gems: these two chests pay 60 together.
        chests.OpenChests([chests.GetChest("boss", 10), chests.GetChest("boss", 20)]);
        var maxCards = 0;
        for (var taps = 0; chestDisplay.IsShowingGachaBoxOpening; taps++)
        {
            // The limit of 400 taps, or 20 seconds, makes a display that never closes fail the
            // test instead of running forever.
            Assert.True(taps < 400, "The chest display does not close");
            Host.Tap(0, 0);
            Host.Run(.05f);
            // Keeps the largest number of cards seen at once, as cards come and go between taps.
            // Fast tapping must not hide one before all 3 were visible together.
            maxCards = Math.Max(maxCards, chestDisplay.Node.AllBelow<PrizeCard>().Count(static card => card.Node.Parent!.Parent!.Name == "Card"));
        }
        Assert.Equal(3, maxCards);
        Assert.Equal(gems + 60, Gems);

        chests.OpenChests([chests.GetChest("boss", 10), chests.GetChest("boss", 20)]);
        Host.Run(3);
        // Cutting the display short after 3 seconds closes it at once, yet still pays both chests
        // in full: 60 + 60 = 120.
        chestDisplay.CutShort();
        Assert.False(chestDisplay.IsShowingGachaBoxOpening);
        Assert.Equal(gems + 120, Gems);

        // Players who leave while a chest is opening get its whole contents at the next start.
        chests.OpenChest(chests.GetChest("boss", 30));
        Host.Run(2);
        // The chest is still opening, so nothing has been added to the 120. The next start then
        // pays its 30.
        Assert.Equal(gems + 120, Gems);
        Start(level: null);
        Host.Await(() => Gems == gems + 150);
    }

    public void Dispose()
    {
        // Closing comes first because it still saves into the folder that is deleted below. The
        // options are static, so they are reset for whichever test runs next.
        CloseGame();
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }

    /// <summary>Closes the game as the player would, after the last save has finished.</summary>
    private void CloseGame()
    {
        // The save needs a running host, so it comes before the disposal. Without a host the
        // argument isn't evaluated either, which lets the first Start call this method.
        _host?.Run(Get<IGameStateService>().SaveImmediate);
        _host?.Dispose();
        _host = null;
    }

    /// <summary>
    /// With a level, the ones before it are recorded as won and that level is started: 5 records 1
    /// to 4 and begins 5. With null, the game only loads what the folder holds, and no match is
    /// started.
    /// </summary>
    private void Start(int? level = 1)
    {
        // The last game has to finish its save before a new one reads the same folder.
        CloseGame();
        GameOptions.Current = new(GameMenu.None);
        _host = new(dataFolder: _folder);
        _host.Stage.Scenes.Show("Game", Game.Build());
        // EndMatch looks for this menu without waiting, so the game counts as started only when
        // the menu is in the scene and registered with the UI service.
        Host.Await(() => _host.Stage.Scenes.FindFirst<GameOverMenu>() != null && Get<UIService>().HasView(GameMenu.GameOver));
        Host.Run(Get<TutorialService>().AwaitScene);
        if (level is not { } targetLevel) return;
        for (var wonLevel = 1; wonLevel < targetLevel; wonLevel++) Flow.UpdatePlayerProgress(wonLevel, Rank.One);
        Flow.StartNextLevel();
        AwaitLevel(targetLevel);
    }

    /// <summary>Ends the running match and waits for its results screen.</summary>
    private T EndMatch<T>(bool isWon, bool waitsUntilSettled = true) where T : ResultsView
    {
        var menu = Host.Stage.Scenes.FindFirst<GameOverMenu>()!;
        // A signal that comes too early is refused, so it is sent on each frame while the match
        // runs. The wait ends when a results view is set and the menu has changed to GameOver.
        Host.Await(() =>
        {
            if (Get<GameModeManager>().IsInGame) Get<ISignalService>().Emit(new VictorySignal { IsWin = isWon });
            return menu.CurrentView != null && Get<UIService>().CurrentMenu == GameMenu.GameOver;
        });
        // IsType accepts no derived type, so a test that names the wrong kind of results screen
        // fails here.
        var view = Assert.IsType<T>(menu.CurrentView);
        if (waitsUntilSettled) Host.Await(() => view.IsSettled);
        return view;
    }

    /// <summary>Lowers the target to one stone and sows into the store to win. Returns false if it isn't the player's turn.</summary>
    private static bool TrySowToVictory()
    {
        var match = Get<IBoardGameService>().VarnoloCoreService!.LastGameMatchData;
        if (!match.TryGetLastTurn(out var turn) || turn.TurnPlayerId != match!.MatchParameters.PlayerId) return false;
        if (!match.TryGetLastBoardState(out var board)) return false;
        // Sowing drops one stone per slot, so a pit needs as many stones as it is slots away from
        // the store. The pit just before the store needs one stone, the pit before that two.
        var pit = Enumerable.Range(0, BoardStateData.PlayerStore).FirstOrDefault(pit => board.Slots[pit].StoneCount >= BoardStateData.PlayerStore - pit);
        match.CurrentRoundParameters.TargetScore = 1;
        // The input controller belongs to the board scene, so it comes from the registry of that
        // scene. The result tells whether the move was accepted, and callers wait for true.
        return ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry.GetService<IInputController>()!
            .TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = turn.TurnPlayerId, SlotIndex = pit, StoneCount = board.Slots[pit].StoneCount }));
    }

    /// <summary>Runs the action in the middle of a frame, as a tap would.</summary>
    private void Press(Action action)
    {
        // The posted action runs during the step, so its direct effects can be checked as soon as
        // this method returns.
        Host.Stage.MainThread.Post(action);
        Host.Step();
    }

    private void AwaitLevel(int level) => Host.Await(() =>
    {
        // Cards may cover the board before a level begins. They are closed on each frame of the
        // wait, or the match would not be reached.
        CloseCards();
        return IsPlaying(level);
    });

    /// <summary>
    /// The opponent's level tells the awaited match from the one before it, and the menu check
    /// rejects a board that is still moving in. Without an opponent the comparison is false.
    /// </summary>
    private bool IsPlaying(int level) => Get<GameModeManager>().IsInGame
        && Flow.CurrentOpponent?.Level == level
        && Get<UIService>() is { CurrentMenu: GameMenu.Board, IsMenuTransitioning: false };
}
