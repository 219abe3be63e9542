/*
 * Plays the game headlessly through its real services and checks the records it keeps about
 * levels. One test wins twelve levels and compares the saved progress after a restart; the other
 * continues a lost match on the older board and then duels a bot. Launch must come first, as the
 * accessors below query the running game. Play polls the host, and each poll makes at most one
 * step for the player, until OnLevelSettled adds an entry to the shared list of outcomes. That
 * list is then the yardstick for ranks, attempts and streaks.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.LegacyBoard;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Tutorial;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.KeepPlaying;
using Varnolo.Ui.Match.Stars;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results;
using Varnolo.Ui.Widgets;
using static Gallery.RunningGame;
using static Varnolo.Tests.App.WholeGame;

namespace Varnolo.Tests.App;

/// <summary>Plays from the first launch to a boss and beyond, taking every extra turn.</summary>
public sealed class LevelRoadTests : IMoveListener, IDisposable
{
    private const int LastLevel = 12;

    /// <summary>
    /// Both launches of the restart test use this folder, which is how progress can carry over from
    /// one to the other.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// One entry per settled match, losses included, oldest first. Play, LossStreak and the checks
    /// on streaks rely on that order.
    /// </summary>
    private readonly List<LevelOutcome> _outcomes = [];
    private HeadlessHost _host = null!;

    private bool _isOlderBoard;
    private GameModeSet? _removedGameModes;
    /// <summary>
    /// Boosts are counted when a move is accepted on the older board, but in OnMove on the newer
    /// one. Only the newer board uses the turn counter.
    /// </summary>
    private int _boostsUsed, _turnsTaken;

    public string MoveListenerType => MoveType.All;
    public bool IsBusy => false;

    private StarProgressionController StarBar =>
        _host.Stage.Scenes.Find(MainScene.BuildIndex)!.Roots.SelectMany(static root => root.AllBelow<StarProgressionController>(onlyActive: false)).Single();

    /// <summary>
    /// These are looked up on each access rather than cached, because the restart test replaces the
    /// running game halfway through.
    /// </summary>
    private static PlayerProfile Player => Get<CharacterManager>().Player;
    private static GameEvent Flow => Get<GameEvent>();
    private static PlayerState State => Get<PlayerState>();
    private static SaveGameManager Save => Get<SaveGameManager>();
    private static IVarnoloCoreService Core => Get<IBoardGameService>().VarnoloCoreService!;

    /// <summary>The number of matches lost since the last win.</summary>
    private int LossStreak => _outcomes.AsEnumerable().Reverse().TakeWhile(static outcome => !outcome.IsWon).Count();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Progress_over_twelve_levels_survives_a_restart(bool isOlderBoard)
    {
        const int givenBoosts = 3;
        _isOlderBoard = isOlderBoard;

        // A lesson on the newer board lends the player one more boost.
        var lentBoosts = isOlderBoard ? 0 : 1;
        Launch();
        // The older board is only loaded when it's in use.
        Assert.Equal(isOlderBoard, _host.Stage.Scenes.FindFirst<Board>() != null);
        var lives = Get<Lives>();
        var swap = Get<IResourceLoadTask<AssetRepository>>().Resource!.GetComponent<Powerup>("boost_swap")!;
        Player.AddMultiWare(swap.Ware.OfAmount(givenBoosts));
        if (!isOlderBoard) Core.RegisterMoveListener(this);
        // Only the first launch is subscribed, so after the restart the list still describes what
        // was played before it.
        Flow.OnLevelSettled += _outcomes.Add;

        // The first level can't start. There is no map to return to yet, so the player can only retry.
        SetBoardAvailable(false);
        Flow.OpenMapOrStartNextLevel();
        _host.Run(1);
        Get<TutorialService>().PlayPressed();
        _host.Run(2);
        var retryButton = _host.Stage.Scenes.FindFirst<NoMapMenu>()!.Content!.GetBelow<MainButton>()!;
        // The board has to be back before the tap, or the retry would fail like the first attempt.
        SetBoardAvailable(true);
        _host.Tap(retryButton.Node);
        while (_outcomes.Count(static outcome => outcome.IsWon) < LastLevel)
        {
            // Read before playing, because a win moves NextLevel on.
            var level = State.NextLevel;
            // Level 8 is lost once: its first attempt follows the win of level 7, while the second
            // follows a loss and is played properly. The level is tested first, so the list isn't
            // indexed while it's still empty.
            Play(losesOnPurpose: level == 8 && _outcomes[^1].IsWon);
            if (lives.Count == 0) lives.SetToFull();
            if (_outcomes[^1].IsWon && !_isOlderBoard) Assert.Equal(_outcomes[^1].Points, StarBar.Points);
            if (level == 9)
            {
                // A level that can't start costs no life.
                SetBoardAvailable(false);
                var before = lives.Count;
                Flow.StartNextLevel();
                Assert.Equal(before, lives.Count);
                // A life that was set aside for the failed start must have been released too, not
                // just left out of the count.
                Assert.Equal(0, Save.SagaLives!.ReservedLives);
                SetBoardAvailable(true);
            }
            if (_outcomes[^1].IsWon) Flow.StartNextLevel();
            else Flow.SagaRematch();
        }

        // This also proves the order: each level is won exactly once, and none is skipped.
        Assert.Equal(Enumerable.Range(1, LastLevel), _outcomes.Where(static outcome => outcome.IsWon).Select(static outcome => outcome.Level));
        Assert.Contains(_outcomes, static outcome => outcome is { Level: 8, IsWon: false });
        // Counts the wins since the last loss. If level 8 is the only one with a loss, these are
        // its second attempt and levels 9 to 12, so the streak is 5.
        Assert.Equal(_outcomes.AsEnumerable().Reverse().TakeWhile(static outcome => outcome.IsWon).Count(), Save.PlayerStats.WinStreak);
        Assert.Equal(LossStreak, Save.PlayerStats.LoseStreak);
        // The lower bound makes sure that a boost was really played; otherwise the check of the
        // remaining boosts would prove little.
        Assert.InRange(_boostsUsed, 1, givenBoosts + lentBoosts);
        var progressBefore = DescribeProgress();
        _host.Dispose();

        Launch();
        Assert.Equal(progressBefore, DescribeProgress());

        // Besides building the text to compare, this checks the game against the recorded
        // outcomes, so it runs the same assertions before and after the restart.
        string DescribeProgress()
        {
            foreach (var level in _outcomes.GroupBy(static outcome => outcome.Level))
            {
                // The best attempt counts, so the lost attempt at level 8 must not lower its rank,
                // though it does add to its attempts.
                Assert.Equal(level.Max(static outcome => outcome.Stars), State.GetRank(level.Key));
                Assert.Equal(level.Count(), State.GetAttempts(level.Key));
                Assert.Equal(level.Count(), State.Progress.GetAttemptsForLevel(level.Key));
            }
            Assert.Equal(givenBoosts + lentBoosts - _boostsUsed, Player.GetPowerupAmount(swap));
            return $"{State.NextLevel} {State.TotalStars} {Get<Lives>().Count} {Save.PlayerStats.WinStreak}";
        }
    }

    [Fact]
    public void The_older_board_lets_players_continue_lost_levels_and_duel_with_bots()
    {
        _isOlderBoard = true;
        Launch();
        Flow.OnLevelSettled += _outcomes.Add;
        for (var level = 1; level < 12; level++) Flow.UpdatePlayerProgress(level, Rank.One);
        Flow.StartNextLevel();
        var games = Get<GameModeManager>();
        var offers = Get<IKeepPlayingService>();
        var flow = ((Board)games.GameModeSet!.GameModes[0].Board).Flow;

        // The opponent needs one more stone to win, and the player is close behind.
        _host.RunUntil(() => flow.IsTurn, withinSeconds: 60);
        var added = new int[BoardState.SlotCount];
        // The additions are what each score lacks. With a target of 25 and scores of 2 and 5, the
        // opponent's last slot gets 25 - 1 - 5 = 19 stones and the player's store 25 - 3 - 2 = 20.
        added[^1] = flow.Standings.Target - 1 - flow.Players[1].Score;
        added[BoardState.PitsPerSide] = flow.Standings.Target - 3 - flow.Players[0].Score;
        flow.ChangeBoard(BoardRules.AddStones(flow.State, added, ["Pebble", "Pebble"]));
        _host.RunUntil(() =>
        {
            if (flow.IsTurn && flow.ActivePlayer == flow.Players[0])
                flow.SubmitMove(new(Player.PlayerId, Array.FindIndex(flow.State.ToCounts(), static count => count > 0)));
            return offers.Offer != null;
        }, withinSeconds: 600);
        var before = flow.State.ToCounts();
        _host.Run(offers.BuyKeepPlaying);
        // Of the 20 stones, each side gets at least 6.
        var gained = flow.State.ToCounts().Zip(before, static (now, before) => now - before).ToArray();
        Assert.Equal(20, gained.Sum());
        Assert.True(gained[..6].Sum() >= 6);
        Assert.True(gained[7..13].Sum() >= 6);
        _host.RunUntil(() => flow.IsTurn, withinSeconds: 60);
        var target = Get<ISagaEndGameOfferConfigProvider>().GetEndGameOffer(0)!.NewVictoryAmount;
        Assert.Equal(target, flow.Standings.Target);
        Assert.Equal(1, flow.Continues);
        Assert.True(games.IsInGame);
        games.CurrentGameMode!.QuitGame();
        // A single outcome shows that the loss that was bought off wasn't settled on its own; only
        // quitting settled the level.
        Assert.False(Assert.Single(_outcomes).IsWon);
        _host.Run(2);
        Get<LevelStarter>().ReturnToMap();
        _host.Run(2);
        Assert.Equal(GameMenu.Saga, Get<UIService>().CurrentMenu);

        Assert.True(games.LaunchGameMode(
            new GameParameters { Type = GameType.PvP, OpponentName = "Mila", TimedTurns = new(true, 20, 0), MatchConfig = new() { MatchId = "duel" } },
            Get<ISagaService>().GetLevelCharacterProfile(5)));
        _host.RunUntil(() =>
        {
            MoveOnOlderBoard(losesOnPurpose: false);
            // The type is checked because the last results may still be those of the level played
            // before.
            return games.LastGameResults?.Parameters.Type == GameType.PvP;
        }, withinSeconds: 900);
        _host.Run(2);
        Assert.Equal(GameMenu.GameOver, Get<UIService>().CurrentMenu);
        Assert.NotNull(_host.Stage.Scenes.FindFirst<GameOverMenu>()!.CurrentView);
        Assert.Equal("Mila", Varnolo.Ui.Results.FinalScore.Of(games.LastGameResults).OpponentName.ToEnglish());
    }

    private void Launch() => _host = WholeGame.Launch(_folder, _isOlderBoard);

    /// <summary>No match can start while the board is unavailable.</summary>
    private void SetBoardAvailable(bool isAvailable)
    {
        if (!_isOlderBoard)
        {
            SetNewerBoard(isAvailable);
            return;
        }
        var games = Get<GameModeManager>();
        // The set is remembered before it's cleared, so calls must alternate: hiding the board
        // twice would store null and lose it.
        if (!isAvailable) _removedGameModes = games.GameModeSet;
        games.GameModeSet = isAvailable ? _removedGameModes : null;
    }

    private void Play(bool losesOnPurpose)
    {
        var before = _outcomes.Count;
        var signals = Get<ISignalService>();
        // The condition doubles as the player: each evaluation may act, and it ends once a new
        // outcome has arrived.
        _host.RunUntil(() =>
        {
            CloseCards();
            if (_isOlderBoard) MoveOnOlderBoard(losesOnPurpose);
            else if (losesOnPurpose) signals.Emit(new AbortMatchSignal { PlayerId = Player.PlayerId });
            // Matches are partly random, and a boss may be too strong: after three losses in a row, the player simply wins.
            else if (LossStreak > 2) signals.Emit(new VictorySignal { IsWin = true });
            else if (Core.LastGameMatchData is { } match && !Core.AreListenersBusy()) MoveOnNewerBoard(match, signals);
            return _outcomes.Count > before;
        }, withinSeconds: 600);
    }

    private void MoveOnOlderBoard(bool losesOnPurpose)
    {
        if (Get<GameModeManager>().CurrentGameMode is not { InGame: true, Board: Board { Flow: var flow } } game) return;
        if (losesOnPurpose) game.QuitGame();
        else if (LossStreak > 2) game.SetWinner(flow.Players[0]);
        // Turns down an offer to continue, so that a lost match gets settled instead of waiting
        // for an answer.
        Get<IKeepPlayingService>().GiveUp();
        if (!flow.IsTurn || flow.ActivePlayer != flow.Players[0]) return;
        // Tries the boost only from turn 7 to 11. If there is no target or the move is refused,
        // the player sows normally below, and nothing is counted.
        if (flow.NumberOfTurns is > 6 and < 12
            && flow.Powerups.FindTargets(flow.Players[0], "boost_swap").FirstOrDefault(-1) is >= 0 and var target
            && flow.SubmitMove(new(Player.PlayerId, target, "boost_swap")))
        {
            _boostsUsed++;
            return;
        }
        var stones = flow.State.ToCounts();
        int[] pits = [.. Enumerable.Range(0, 6).Where(pit => stones[pit] > 0)];
        // A pit whose stones just reach the store earns an extra turn, such as pit 4 with 2
        // stones, which fill pit 5 and slot 6. The last such pit is preferred, because sowing an
        // earlier one would add stones to it and spoil its count. Without any, the last filled pit
        // is sown.
        Assert.True(flow.SubmitMove(new(Player.PlayerId, pits.LastOrDefault(pit => stones[pit] == 6 - pit, pits[^1]))));
    }

    private void MoveOnNewerBoard(MatchData match, ISignalService signals)
    {
        var parameters = match.MatchParameters;
        if (match.CanKeepPlayingBeUsed()) signals.Emit(new KeepPlayingSignal { SourceView = "KeepPlaying" });
        if (!match.TryGetLastTurn(out var turn) || turn.TurnPlayerId != parameters.PlayerId || !match.TryGetLastBoardState(out var board)) return;
        int[] pits = [.. Enumerable.Range(0, 6).Where(pit => board.Slots[pit].StoneCount > 0)];
        if (pits.Length == 0) return;
        // A lesson only accepts the move that it asks for.
        if (TutorialStepManager.For(parameters)?.CurrentStep?.Highlight is { Data: { } expected } highlight)
        {
            if (highlight.Type == HighlightType.Boost) signals.Emit(new BoostSignal { SourceView = "BoostBar", BoostType = expected.BoostId });
            else signals.Emit(new SlotIndexSignal { SourceView = nameof(SlotAgent), SlotIndex = expected.SlotIndex });
            return;
        }
        // The counter rises on each pass that gets here, so only the fourth one in a match, when
        // it reads 3, can play the boost. Lesson moves return earlier and don't count.
        if (_turnsTaken++ == 3
            && BoostModifier.Find(parameters) is { } boosts
            && board.Slots[BoardStateData.PlayerStore].StoneCount >= boosts.GetBoostCost(BoostType.Swap)
            && parameters.PlayerMatchInventory!.CountOf(BoostType.Swap) > 0)
            signals.Emit(new BoostSignal { SourceView = "BoostBar", BoostType = BoostType.Swap });
        var best = pits.LastOrDefault(pit => board.Slots[pit].StoneCount == 6 - pit, pits[^1]);
        signals.Emit(new SlotIndexSignal { SourceView = nameof(SlotAgent), SlotIndex = best });
    }

    void IMoveListener.OnMove(ProcessedMove processedMove)
    {
        // Starting each match at zero gives each one its own chance to play a boost.
        if (processedMove.MovePlayed.MoveData is StartMatchMoveData) _turnsTaken = 0;
        if (processedMove.MovePlayed.MoveData is not BoostMoveData boost || boost.PlayerId != Player.PlayerId) return;
        _boostsUsed++;
    }

    public void Dispose()
    {
        // The board's availability and the options outlive a test, so they are restored even if it
        // failed while the board was hidden. The game is closed before its folder is deleted.
        SetNewerBoard(true);
        _host.Dispose();
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }
}
