/*
 * Runs the game modes of the older board in a complete headless game whose board is a fake. The
 * constructor starts the game, loads the board scene, adds the duel next to the FakeBoard and
 * registers the test as a listener. Tests then launch a duel, let three seconds pass so that turns
 * begin, and name a winner or quit. What happened is read from the recorded events, the board's
 * calls and the services for lives, trophies and progress. Two online tests use only the stakes
 * service and skip the board.
 */
using Stagix;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.LegacyBoard;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking.Game;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>Tests the older board's game modes on a fake board that only records what happens.</summary>
public sealed class DuelTests : IDisposable, GameModeManager.GameModeListener
{
    private readonly GameRun _run = new();
    private readonly FakeBoard _board = new();
    private readonly Duel _duel = new();
    private readonly List<string> _events = [];

    public DuelTests()
    {
        _run.Host.Run(_run.Get<GameEvent>().Initialize);
        var page = new Page();
        var book = new Book { DefaultPage = page };
        var scene = _run.Host.Stage.Scenes.Load(BoardScene.BuildIndex);
        _run.Host.Run(() => scene.Done);
        scene.Scene.Add(new Stagenode("Older board")
        {
            new GameModeSet { GameModeBook = book, GameModePage = page },
            new Stagenode("Book") { book, new Stagenode("Page") { page } },
            new Stagenode("Duel") { _duel, _board },
        });
        _run.Host.Step(2);
        // Seat 0 gets the real player's profile, so a win for it counts as the player's win. Seat
        // 1 keeps its computer character.
        _board.Players[0].Controller.Profile = _run.Player;
        Games.AddGameModeListener(this);
        SetNewBoard(isOn: false);
    }

    private GameModeManager Games => _run.Get<GameModeManager>();

    [Fact]
    public void Levels_on_the_older_board_count_towards_lives_and_progress()
    {
        var flow = _run.Get<GameEvent>();
        // Completing levels 1 to 6 makes 7 the next level.
        for (var level = 1; level < 7; level++) flow.UpdatePlayerProgress(level, Rank.One);
        flow.StartNextLevel();
        Assert.Equal(2, _run.Get<Lives>().Count);
        _run.Host.Run(3);
        // The two lists are separate, so this shows what happened but not whether the start came
        // before the turns.
        Assert.Equal(["start Saga", "turns"], _events.Concat(_board.Calls));

        _board.Players[1].Rank = Rank.Three;
        _duel.SetWinner(_board.Players[1]);
        // The game was already decided by the line above, so this second winner has to be ignored.
        // The outcome below is still a loss.
        _duel.SetWinner(_board.Players[0]);
        Assert.Equal(7, flow.LastOutcome!.Level);
        Assert.False(flow.LastOutcome.IsWon);
        // The rank of three belonged to the opponent, so it earns the player no stars.
        Assert.Equal(0, flow.LastOutcome.Stars);
        // The count was already 2 while the level was running, so losing takes nothing more.
        Assert.Equal(2, _run.Get<Lives>().Count);
        Assert.Equal(7, _run.State.NextLevel);
        Assert.False(Games.IsInGame);

        flow.SagaRematch();
        _run.Host.Run(3);
        _board.Players[0].Rank = Rank.Three;
        _duel.SetWinner(_board.Players[0]);
        Assert.Equal(7, flow.LastOutcome.Level);
        Assert.Equal(3, flow.LastOutcome.Stars);
        Assert.Equal(2, _run.Get<Lives>().Count);
        Assert.Equal(8, _run.State.NextLevel);
        // Three winners were named, but just two games were played.
        Assert.Equal(2, Games.GameHistory.Count);
    }

    [Fact]
    public void Leaving_a_game_before_it_begins_counts_as_a_loss()
    {
        Assert.True(Games.LaunchGameMode<Duel>(new() { Type = GameType.PwF }));
        // Half a second is too short for the turns to begin. The three seconds after quitting
        // would let them begin if the start were still pending.
        _run.Host.Run(.5f);
        _duel.QuitGame();
        _run.Host.Run(3);
        // Listeners hear of the end although no start was reported.
        Assert.Equal(["end PwF"], _events);
        Assert.Empty(_board.Calls);
        Assert.True(Games.LastGameResults is { IsForfeited: true, Winner.Profile: not PlayerProfile });
    }

    [Fact]
    public void Leaving_while_the_victory_is_shown_counts_as_a_win()
    {
        Assert.True(Games.LaunchGameMode<Duel>(new() { Type = GameType.PwF }));
        _run.Host.Run(3);
        // The board already has a victor when the player quits, so the result stands and isn't a
        // forfeit.
        _board.Victor = _board.Players[0];
        _duel.QuitGame();
        Assert.True(Games.LastGameResults is { IsForfeited: false, Winner.Profile: PlayerProfile });
    }

    [Fact]
    public void Only_the_duel_itself_is_the_same_on_both_machines()
    {
        // Both duels have the same match ID. Equal draws during them show that the random numbers
        // restart from the same point, and different draws afterwards show that this doesn't carry
        // on outside the duel.
        var (inDuel, afterDuel) = PlayAndDraw();
        var (inSameDuel, afterSameDuel) = PlayAndDraw();
        Assert.Equal(inDuel, inSameDuel);
        Assert.NotEqual(afterDuel, afterSameDuel);

        (int InDuel, int AfterDuel) PlayAndDraw()
        {
            Assert.True(Games.LaunchGameMode<Duel>(new() { Type = GameType.PwF, MatchConfig = new() { MatchId = "duel" } }));
            _run.Host.Run(3);
            var inDuel = Draw();
            _duel.SetWinner(_board.Players[0]);
            return (inDuel, Draw());
        }

        static int Draw() => Varnolo.Core.Utilities.Random.Range(0, int.MaxValue);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Reports_name_the_opponent_whichever_seat_the_player_has(bool isFirst)
    {
        var player = _run.Player.PlayerId;
        // The player takes the first seat in one case and the second in the other, so the opponent
        // can't be found by seat number alone.
        var (first, second) = isFirst ? (player, "Bo") : ("Bo", player);
        Assert.True(Games.LaunchGameMode<Duel>(new() { Type = GameType.PvP, MatchConfig = new() { Player1Id = first, Player2Id = second } }));
        _run.Host.Run(3);
        Assert.Equal("Bo", _run.Get<IGameActivityTrackerService>().OpponentId);
    }

    [Fact]
    public void An_online_duel_pays_once_and_never_leaves_negative_trophies()
    {
        var stakes = _run.Get<OnlineStakes>();
        _run.Host.Run(stakes.Initialize);
        _run.Host.Run(() => LeaguesConfig.Instance.Initialize());
        _run.Player.SetTrophies(5);
        var coins = _run.Coins;
        // A player with 5 trophies can lose no more than 5, so the total stops at 0. The result
        // holds the change in trophies and then the coins.
        Assert.Equal((-5, 0), stakes.Settle("lost", isWon: false, stakes.PredictTrophies(isWon: false, opponentTrophies: 0)));
        Assert.Equal(0, _run.Player.Trophies);
        Assert.Equal(2, _run.Get<Lives>().Count);
        var trophies = stakes.PredictTrophies(isWon: true, opponentTrophies: 0);
        Assert.Equal((30, 10), stakes.Settle("won", isWon: true, trophies));
        // Settling the same match ID again pays nothing, so trophies and coins below have grown by
        // one reward.
        Assert.Equal((0, 0), stakes.Settle("won", isWon: true, trophies));
        Assert.Equal(30, _run.Player.Trophies);
        Assert.Equal(coins + 10, _run.Coins);
        Assert.Equal(2, _run.Get<Lives>().Count);

        // A new duel can start even if the server never reported the result of the last one.
        Assert.True(stakes.HoldDuel("endless", meetsPerson: true) && stakes.HoldDuel("next", meetsPerson: true));
        // Together the two holds lower the lives from 2 to 1, not by one each.
        Assert.Equal(1, _run.Get<Lives>().Count);
    }

    /// <summary>A win with 70 trophies reaches the second league, unless it earns no trophies.</summary>
    [Theory]
    [InlineData(true, 30, 11)]
    [InlineData(false, 0, 10)]
    public void A_duel_promises_the_coins_of_the_league_after_a_win(bool countsForTrophies, int trophies, int coins)
    {
        var stakes = _run.Get<OnlineStakes>();
        _run.Host.Run(stakes.Initialize);
        _run.Host.Run(() => LeaguesConfig.Instance.Initialize());
        _run.Player.SetTrophies(70);
        // With trophies, 70 + 30 = 100 gives the 11 coins of the second league. Without them the
        // player stays at 70 and is promised 10.
        Assert.Equal((trophies, coins), stakes.PredictOutcome(isWon: true, opponentTrophies: 0, countsForTrophies));
    }

    void GameModeManager.GameModeListener.OnGameModeStart(GameMode gameMode, GameParameters parameters) => _events.Add($"start {parameters.Type}");
    void GameModeManager.GameModeListener.OnGameModeEnd(GameMode gameMode, GameResults results) => _events.Add($"end {results.Parameters.Type}");

    public void Dispose()
    {
        // The configuration is static, so the next test would use it too.
        SetNewBoard(isOn: true);
        _run.Dispose();
    }

    /// <summary>
    /// Switches both flags of the older board's tests together. Turning them on again in Dispose
    /// doesn't depend on their earlier values.
    /// </summary>
    private void SetNewBoard(bool isOn)
    {
        foreach (var flag in _run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags)
            if (flag.Id is "boardRebuild" or "levelParamRework") flag.Enabled = isOn;
    }

    /// <summary>
    /// Stands in for the board, its turn manager and its network manager at once, so calls to any
    /// of them end up in the same object. StartTurns is recorded; the other calls of the managers
    /// do little or nothing.
    /// </summary>
    private sealed class FakeBoard : Stagelet, IBoard, ITurnManager, INetworkedGameManager
    {
        public List<string> Calls { get; } = [];
        public Seat[] Players { get; } = [new(), new()];
        public GameMode? GameMode { get; set; }
        public Sprite? BoardSprite { get; set; }
        public IPlayer? Victor { get; set; }
        IReadOnlyList<IPlayer> IBoard.Players => Players;
        public ITurnManager TurnManager => this;
        public INetworkedGameManager NetworkedGameManager => this;
        public IPlayer GetPlayerControlledPlayer() => Players[0];
        public void StartTurns(GameParameters parameters) => Calls.Add("turns");
        public int GetNumberOfTurns() => 1;
        public void StartGame(GameParameters parameters) { }
        /// <summary>
        /// Aborting names seat 1, the opponent, as the winner. GameMode has to be set by then.
        /// </summary>
        public void AbortGame() => GameMode!.SetWinner(Players[1]);
        public void OnGameModeEnd(GameMode gameMode, GameResults results) { }
    }

    /// <summary>
    /// Acts as its own controller, so choosing a computer or online opponent keeps the same seat
    /// and profile. A test sets Rank before it names a winner, because GetResults reads it at that
    /// moment.
    /// </summary>
    private sealed class Seat : IPlayer, IController
    {
        public Profile Profile { get; set; } = new NodeCharacterProfile();
        public Rank Rank { get; set; }
        public IController Controller => this;
        public IController SetAIController() => this;
        public IController SetPvpOpponentController() => this;
        public PlayerGameResult GetResults() => new(Profile, 0, 0, 0, 0, Rank);
    }
}
