/*
 * Plays level 61 on the older board in a headless game, from the first turn to the results. The
 * constructor records levels 1 to 60 as won, starts the next one and returns when the player may
 * move, so a test can submit a move at once. Tests that need other conditions quit this match and
 * start a new one. They change the board through its flow and let the host run until the screens
 * have caught up.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.LegacyBoard;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results;
using Varnolo.Ui.Results.Stars;
using static Gallery.RunningGame;
using static Varnolo.Tests.App.WholeGame;

namespace Varnolo.Tests.App;

/// <summary>Tests a level on the older board as the player sees it.</summary>
public sealed class OlderLevelTests : IDisposable
{
    /// <summary>
    /// The constructor completes the levels below this one, 1 to 60, so that StartNextLevel opens
    /// level 61.
    /// </summary>
    private const int FirstTimedLevel = 61;

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// Not read-only, because one test closes the game and launches a second one from the same
    /// folder. Dispose then closes whichever game is current.
    /// </summary>
    private HeadlessHost _host;

    public OlderLevelTests()
    {
        _host = Launch(_folder, isOlderBoard: true);
        for (var level = 1; level < FirstTimedLevel; level++) Get<GameEvent>().UpdatePlayerProgress(level, Rank.One);
        Ui.GoToMenu(GameMenu.Saga);
        _host.Run(2);
        Get<GameEvent>().StartNextLevel();
        _host.Run(1);
        CloseCards();
        _host.RunUntil(() => Board.Flow.IsOwnTurn, withinSeconds: 60);
    }

    private static UIService Ui => Get<UIService>();
    /// <summary>
    /// Looked up at each access, since a test that starts another match would otherwise keep using
    /// the board of the one it quit.
    /// </summary>
    private Board Board => _host.Stage.Scenes.FindFirst<Board>()!;

    [Fact]
    public void A_running_level_hides_the_wallet_and_blocks_the_shop()
    {
        // The search includes inactive nodes, because a hidden bar could otherwise be missed and
        // the lookup would give null.
        Assert.False(_host.Stage.Scenes.FindFirst<WalletBarView>(onlyActive: false)!.IsShowing);
        Ui.GoToMenu(GameMenu.Store);
        _host.Run(1);
        Assert.Equal(GameMenu.Board, Ui.CurrentMenu);
    }

    [Fact]
    public void Pausing_stops_the_turn_timer_and_taps_made_too_early_are_ignored()
    {
        _host.Stage.Scenes.FindFirst<Pause>()!.ShowDropDownMenu();
        // Two frames let the pause take effect before the time is read. A value read earlier could
        // still change and fail the comparison below.
        _host.Step(2);
        var turnTime = Board.TurnTime;
        _host.Run(30);
        Assert.Equal(turnTime, Board.TurnTime);
        Assert.True(Board.Animator.Skin.Lid.Node.Active);
        // The turns below need a running match, so the pause is ended here by a tap on the lid.
        _host.Tap(Board.Animator.Skin.Lid.Node);
        _host.Step(2);

        var flow = Board.Flow;
        // The player may happen to get several moves in a row.
        while (flow.ActivePlayer == flow.Players[0])
        {
            _host.RunUntil(() => flow.IsOwnTurn, withinSeconds: 60);
            // Plays the first slot that holds a stone, for example slot 2 if the counts begin with
            // 0, 0, 3. The loop repeats this until the turn has passed to the opponent.
            flow.SubmitMove(new(flow.Players[0].Id, Array.FindIndex(flow.State.ToCounts(), static count => count > 0)));
        }
        Assert.False(TapIsQueued(0));
        _host.RunUntil(() => flow.IsPlayerNext, withinSeconds: 60);
        Assert.True(TapIsQueued(0));

        // Each call makes a real tap and then reads the slot's marker for an early tap. The first
        // call comes while the opponent still has moves to make, the second once the player is
        // next.
        bool TapIsQueued(int pit)
        {
            _host.Tap(Board.Animator.Skin.GetSlotAgent(pit).Node);
            return Board.Animator.Skin.GetSlotAgent(pit).EarlyTap!.Active;
        }
    }

    [Fact]
    public void Slots_that_a_sow_will_reach_stay_lit_until_their_last_stone_has_landed()
    {
        var flow = Board.Flow;
        var move = new BoardMove(flow.LocalPlayer.Id, Array.FindIndex(flow.State.ToCounts(), static count => count > 1));
        // The preview has to be taken before the move changes the board. Several stones can land
        // in the same slot, so duplicates are dropped, and sorting makes the result comparable
        // with the list of lit slots.
        var reachedSlots = flow.Preview(move)[0].Transfers.Select(static transfer => transfer.To).Distinct().Order();
        Assert.True(flow.SubmitMove(move));
        _host.Step(2);
        Assert.Equal(reachedSlots, FindLitSlots());
        _host.RunUntil(() => !FindLitSlots().Any(), withinSeconds: 5);

        IEnumerable<int> FindLitSlots() =>
            Board.Animator.Skin.Slots.Where(static slot => slot.SowHint!.Active).Select(static slot => slot.SlotIndex).Order();
    }

    [Fact]
    public void Stones_above_the_target_score_disappear_from_the_store_but_count_in_the_results()
    {
        var flow = Board.Flow;
        var stonesInStore = 0;
        // Counts the stones at the moment the game is decided, so the handler must be attached
        // before the board changes below.
        Board.Animator.OnGameDecided += _ => stonesInStore = Board.Animator.Skin.GetSlotAgent(BoardStateData.PlayerStore).GetAllStoneIds().Count;
        var target = flow.Standings.Target;
        var stones = new int[BoardState.SlotCount];
        // Brings the score to exactly four above the target. With a target of 30 and a score of 2,
        // 32 stones are added: the results must count 34, while the store shows 30.
        stones[BoardStateData.PlayerStore] = target + 4 - flow.Players[0].Score;
        flow.ChangeBoard(BoardRules.AddStones(flow.State, stones, [BallCollection.Pebble, BallCollection.Pebble]));
        _host.RunUntil(() => Ui.CurrentMenu == GameMenu.GameOver && !Ui.IsMenuTransitioning, withinSeconds: 60);
        Assert.Equal(target, stonesInStore);
        Assert.Equal(target + 4, FinalScore.Of(Get<GameModeManager>().LastGameResults).Player);
    }

    [Fact]
    public void Closing_the_game_during_the_winning_move_still_wins_the_level()
    {
        var lives = Get<Lives>().Count;
        var flow = Board.Flow;
        flow.SetVictoryBallAmount(1);
        var stones = flow.State.ToCounts();
        // A sow from this pit gets as far as the store if it has one stone for each step. With six
        // pits, pit 4 needs two: one for pit 5 and one for the store. With the victory amount set
        // to 1, that single stone wins.
        var pitThatReachesStore = Enumerable.Range(0, BoardState.PitsPerSide).First(pit => stones[pit] >= BoardState.PitsPerSide - pit);
        Assert.True(flow.SubmitMove(new(flow.Players[0].Id, pitThatReachesStore)));
        // No frame runs between the move and the closing, so the win can't have been shown yet.
        // The first game must be disposed before the second one opens the same folder.
        _host.Stage.Close();
        Assert.True(_host.Stage.IsQuitting);
        _host.Dispose();
        _host = Launch(_folder, isOlderBoard: true);
        Assert.Equal(FirstTimedLevel + 1, Get<PlayerState>().NextLevel);
        // The first count was read during the level, and a won level leaves one life more than
        // that.
        Assert.Equal(lives + 1, Get<Lives>().Count);
    }

    /// <summary>
    /// In the level the player owns one boost, so using it empties the stock and puts it up for
    /// sale. In the duel the player owns two, yet the count must drop to 0 after one use without
    /// the boost being out of stock.
    /// </summary>
    [Theory]
    [InlineData(GameType.Saga, 1, true)]
    [InlineData(GameType.PvP, 2, false)]
    public void Boosts_that_run_out_can_be_bought_in_levels_but_work_only_once_in_duels(GameType type, int owned, bool isForSale)
    {
        const string boost = "boost_incinerate";
        var games = Get<GameModeManager>();
        games.CurrentGameMode!.QuitGame();
        Get<CharacterManager>().Player.AddMultiWare(Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>($"{boost}_item")!.OfAmount(owned));
        _host.Run(2);
        if (type == GameType.Saga) PlayAgain();
        else games.LaunchGameMode(new() { Type = type, MatchConfig = new() { MatchId = "duel" } }, Get<ISagaService>().GetLevelCharacterProfile(5));
        var flow = Board.Flow;
        _host.RunUntil(() => flow.IsOwnTurn, withinSeconds: 60);
        // Gives the store at index 6 as many stones as the boost costs, so that the player can pay
        // for it. The other 13 slots get one stone each, so no pit is empty when a target is
        // chosen.
        int[] added = [1, 1, 1, 1, 1, 1, BoostPrices.Of(boost), 1, 1, 1, 1, 1, 1, 1];
        flow.ChangeBoard(BoardRules.AddStones(flow.State, added, [BallCollection.Pebble, BallCollection.Pebble]));
        _host.RunUntil(() => flow.IsOwnTurn, withinSeconds: 60);
        Assert.True(flow.SubmitMove(new(flow.Players[0].Id, flow.Powerups.FindTargets(flow.Players[0], boost).First(), boost)));
        // Both sides can have a button for the same boost, so the opponent's is skipped.
        var button = Board.Node.AllBelow<BoostTouchable>().First(static button => !button.IsOpponentBoost && button.Kind.PowerupId == boost);
        Assert.Equal(0, button.StateData.InventoryCount);
        Assert.Equal(isForSale, button.StateData.IsOutOfStock);
        if (!isForSale) return;

        // During a pause, a tap on the boost only ends the pause. It neither selects nor buys the boost.
        var pause = _host.Stage.Scenes.FindFirst<Pause>()!;
        pause.ShowDropDownMenu();
        _host.Run(1);
        _host.Tap(button.Node);
        _host.Run(1);
        Assert.False(pause.IsPaused);
        Assert.Equal(PopupMenu.None, Ui.CurrentPopup);
    }

    [Fact]
    public void A_stone_with_a_bonus_increases_the_gems_for_a_boss()
    {
        const int boss = 60, gemsPerBoss = 20;
        Get<GameModeManager>().CurrentGameMode!.QuitGame();
        _host.Run(2);
        var gem = Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Currency>("jewel")!;
        var bonus = new CurrencyBonusBuff(GemArt.Gem, CombinedText.Untranslated("+50 %"), gem, BonusPercent: 50);
        // The ball has to be in the loadout before the challenge starts the match in which it
        // should count.
        Get<CharacterManager>().Player.GetLoadout().Balls[0] = new Ball("Pebble") { Buffs = [bonus] };
        var gems = Get<IWalletDataProvider>().GetAmount(WalletConst.GemID);
        Get<GameEvent>().ChallengeCharacter(Get<ISagaService>().GetLevelCharacterProfile(boss));
        _host.RunUntil(() => Board.Flow.IsPlaying, withinSeconds: 60);
        Get<GameModeManager>().CurrentGameMode!.SetWinner(Board.Flow.LocalPlayer);
        // A bonus of 50 % on 20 gems gives 20 * 3 / 2 = 30. Multiplying first keeps the integer
        // arithmetic exact.
        Assert.Equal(gems + gemsPerBoss * 3 / 2, Get<IWalletDataProvider>().GetAmount(WalletConst.GemID));
    }

    [Fact]
    public void Results_explain_a_loss_on_time_and_show_the_star_for_a_win()
    {
        var games = Get<GameModeManager>();
        while (!Board.Flow.Clock.HasForfeited) Board.Flow.Clock.CountIgnoredTurn();
        // The match ends by quitting, but the results must still name the expired time as the
        // reason.
        games.CurrentGameMode!.QuitGame();
        Assert.Equal("Your time ran out three times", FinalScore.Of(games.LastGameResults).Story?.ToEnglish());

        _host.Run(2);
        PlayAgain();
        _host.RunUntil(() => Board.Flow.IsPlaying, withinSeconds: 60);
        games.CurrentGameMode!.SetWinner(Board.Flow.Players[0]);
        // No frame has run since the win, so the results menu may still be inactive and is
        // searched for among inactive nodes too.
        var stars = _host.Stage.Scenes.FindFirst<GameOverMenu>(onlyActive: false)!.Node.AllBelow<AnimatedRankDisplay>(onlyActive: false).First();
        _host.RunUntil(() => stars.Stars[0].Filled.Active, withinSeconds: 60);
    }

    /// <summary>
    /// Returns as soon as the cards are closed. Callers still have to wait until the new match is
    /// being played before they use its flow.
    /// </summary>
    private static void PlayAgain()
    {
        Get<GameEvent>().SagaRematch();
        CloseCards();
    }

    public void Dispose()
    {
        SetNewerBoard(true);
        _host.Dispose();
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }
}
