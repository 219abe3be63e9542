/*
 * Plays duels between the complete game and an opponent called Bo, who is just a BoardFlow, with
 * both using the same cloud database file. The constructor starts the game and signs Bo in,
 * JoinAsOpponent finds the match and begins Bo's board, and Play moves for both sides until the
 * duel is settled. Results are read from the cloud and compared with what the game recorded. Other
 * tests dispose the game in the middle of a duel and start it again on the same folder, where the
 * duel must still be settled.
 */
using Stagix;
using Varnolo.App;
using Varnolo.LegacyBoard;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Tests.LegacyBoard;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Results;
using static Gallery.RunningGame;
using static Varnolo.Tests.App.WholeGame;

namespace Varnolo.Tests.App;

/// <summary>Tests duels on the older board between the complete game and a second player without a screen, who share a cloud.</summary>
public sealed class OlderDuelTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// The options are static, and the constructor and one test replace them, so Dispose needs the
    /// earlier value.
    /// </summary>
    private readonly OnlineOptions _originalOptions = OnlineOptions.Current;
    private readonly EmbeddedCloud _cloud;
    /// <summary>
    /// The fixed seed repeats the same sequence of random numbers in every run.
    /// </summary>
    private readonly System.Random _random = new(4);
    private readonly FakeBoardAnimator _animator = new();
    private readonly BoardFlow _opponentBoard;
    /// <summary>
    /// Replaced by tests that restart the game, so anything obtained through Get before a restart
    /// belongs to the old host.
    /// </summary>
    private HeadlessHost _host;

    public OlderDuelTests()
    {
        var file = Path.Combine(_folder, "cloud.db");
        // Must be set before Start, so that the game opens the same cloud file as Bo.
        OnlineOptions.Current = new(CloudFile: file);
        _host = Start();
        for (var level = 1; level < 40; level++) Get<GameEvent>().UpdatePlayerProgress(level, Rank.One);
        _cloud = new(file, Path.Combine(_folder, "other.json"));
        _host.Run(() => _cloud.Account.SignInAnonymously(default));
        _opponentBoard = new(_animator);
        // Bo has no screen to leave the match from, so the board ends itself after a win or when
        // the opponent leaves. Play waits for that.
        _opponentBoard.OnWon += _ => _opponentBoard.End();
        _opponentBoard.Exchange.OnOpponentLeft += _opponentBoard.End;
    }

    /// <summary>How a match ends for the player of the complete game.</summary>
    public enum End { Played, Quit, MarkedAbsent }

    private static PlayerProfile Player => Get<CharacterManager>().Player;
    /// <summary>
    /// Valid only while a game mode is set and its first game is played on the older board;
    /// otherwise the lookup or the cast fails.
    /// </summary>
    private static BoardFlow Board => ((Board)Get<GameModeManager>().GameModeSet!.GameModes[0].Board).Flow;

    /// <summary>
    /// Strangers meet through matchmaking and friends through a room code. Friends also play a
    /// rematch, which the player quits.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    [InlineData(false, End.Quit)]
    [InlineData(false, End.MarkedAbsent)]
    public void Two_players_complete_a_duel_from_matchmaking_to_the_results(bool areFriends, End end = End.Played)
    {
        var friends = Get<IPwFService>();
        var isFound = false;
        Get<IPvPService>().SubscribeToMatchFound(() => isFound = true);
        _host.Do(() =>
        {
            if (areFriends) friends.PayWithFree();
            else Get<MatchmakingManager>().FindStranger(30);
        });
        // Bo can't join a friend before the room has a code. For strangers the condition holds at
        // once.
        RunUntil(() => !areFriends || !string.IsNullOrEmpty(friends.RoomCode));
        string[] boosts = [BoostType.Swap, BoostType.TakeOne];
        var opponent = new MatchSeeker("Bo", Level: 10, boosts, DuelTerms.OlderBoardRules);
        _host.Run(() => JoinAsOpponent(boosts, areFriends
            ? Matchmaker.JoinFriend(_cloud.Documents, opponent, friends.RoomCode!, onAnswer: null, default)
            : Matchmaker.FindStranger(_cloud.Documents, opponent, default)));
        var screens = Get<UIService>();
        _host.Do(() =>
        {
            screens.ShowPopup(PopupMenu.SettingsPopup);
            LegalPages.Show();
        });
        RunUntil(() => isFound && screens.CurrentMenu == GameMenu.PvPMatchFound);
        _host.Run(1);
        // Popups and dialogs that were open before must not cover the match.
        Assert.Equal(PopupMenu.None, screens.CurrentPopup);
        Assert.False(Dialog.IsOpen);
        Play(areFriends, end);
        if (!areFriends) return;

        // Both players want a rematch.
        isFound = false;
        _host.Do(friends.StartRematch);
        // Bo finds the rematch through the id of the duel just played, which GetDuel still
        // describes here.
        _host.Run(() => JoinAsOpponent(
            boosts,
            Matchmaker.FindRematch(_cloud.Documents, opponent, Get<IPvPService>().GetDuel().Parameters.Terms!.MatchId, default)));
        RunUntil(() => isFound);
        Play(areFriends, End.Quit);
    }

    /// <summary>The player may quit before the stones have come to rest, and use another server afterwards.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void Winning_offline_and_then_quitting_the_game_counts_as_a_win(bool quitsAtOnce, bool changesServer)
    {
        var lives = Get<Lives>().Count;
        var isFound = false;
        Get<IPvPService>().SubscribeToMatchFound(() => isFound = true);
        _host.Do(static () => Get<MatchmakingManager>().FindStranger(30));
        var opponent = new MatchSeeker("Bo", Level: 10, Boosts: [], DuelTerms.OlderBoardRules);
        _host.Run(() => JoinAsOpponent([], Matchmaker.FindStranger(_cloud.Documents, opponent, default), isNearlyOver: true));
        RunUntil(() => isFound);
        _host.Do(static () => Assert.True(Get<IPvPService>().LaunchPvPMatch()));
        // Bo has the first turn and plays the farthest pit, which can't win in this position, so
        // the turn passes to the player.
        RunUntil(() =>
        {
            _animator.Update();
            _opponentBoard.Update(.1f);
            if (_opponentBoard.IsOwnTurn) _opponentBoard.SubmitMove(new("Bo", 0));
            return Board.IsOwnTurn;
        });
        // Read now, because HeldDuel is null once the duel has been settled after the restart.
        var duelId = Player.HeldDuel!.MatchId;
        // The winning move is made offline. It has to be kept with the save data and sent by the
        // restarted game.
        Get<CloudConditions>().IsOffline = true;
        _host.Do(static () => Assert.True(Board.SubmitMove(new(Player.PlayerId, 5))));
        if (!quitsAtOnce)
        {
            // Without the early quit, the match ends and the state is saved first. With it, the
            // host is disposed right after the move was submitted.
            RunUntil(static () => !Get<GameModeManager>().IsInGame);
            _host.Run(Get<IGameStateService>().SaveImmediate);
        }
        _host.Dispose();

        if (changesServer) OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "elsewhere.db"));
        _host = Start();
        RunUntil(static () => Player is { HeldDuel: null, UnsentMoves: null });
        // Read through Bo's cloud, which stays on the first file, so the win must arrive there
        // even if the game now uses another server. On that other server the player has no
        // trophies, hence the expected 0.
        var result = ReadResult(duelId);
        Assert.Equal(Player.PlayerId, result.Winner);
        Assert.Equal(changesServer ? 0 : result.Of(Player.PlayerId).Total, Player.Trophies);
        Assert.Equal(lives, Get<Lives>().Count);
    }

    [Fact]
    public void Closing_the_game_during_the_winning_move_against_a_bot_still_wins()
    {
        var lives = Get<Lives>().Count;
        var isFound = false;
        Get<IPvPService>().SubscribeToMatchFound(() => isFound = true);
        // FindMatch leads to a bot, so nobody joins through the second cloud here.
        _host.Do(static () => Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => isFound);
        _host.Do(static () => Assert.True(Get<IPvPService>().LaunchPvPMatch()));
        RunUntil(static () => Board.IsOwnTurn);
        var stones = new int[BoardState.SlotCount];
        // Puts the target score straight into the player's store, which wins at once. The game is
        // then closed before it can finish the match.
        stones[BoardRing.StoreOf(Board.Players[0].Side)] = Board.Standings.Target;
        _host.Do(() => Board.ChangeBoard(BoardRules.AddStones(Board.State, stones, [BallCollection.Pebble, BallCollection.Pebble])));
        _host.Dispose();
        _host = Start();
        RunUntil(static () => Player.HeldDuel == null);
        Assert.True(Player.Trophies > 0);
        Assert.Equal(lives, Get<Lives>().Count);
    }

    public void Dispose()
    {
        // Bo's board ends while its cloud is still open, and the folder is deleted last because
        // the database and the save data are in it.
        _opponentBoard.End();
        SetNewerBoard(true);
        _host.Dispose();
        _cloud.Dispose();
        OnlineOptions.Current = _originalOptions;
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }

    /// <summary>
    /// CreateDirectory leaves an existing folder as it is, so each restart loads the save data of
    /// the previous run.
    /// </summary>
    private HeadlessHost Start() => Launch(Directory.CreateDirectory(Path.Combine(_folder, "game")).FullName, isOlderBoard: true);

    private void Play(bool areFriends, End end)
    {
        _host.Do(static () => Assert.True(Get<IPvPService>().LaunchPvPMatch()));
        var games = Get<GameModeManager>();
        var settlement = Get<DuelSettlement>();
        var moves = 0;
        // Make the first move late, to check that the opponent doesn't count as silent before their turn begins.
        bool HasThought() => moves > 0 || Board.Clock.Remaining < 10;
        // Taken anew for each match. In a rematch, LastOutcome still holds the first duel, and
        // comparing ids keeps it from ending the loop early.
        var duelId = Get<IPvPService>().GetDuel().Parameters.Terms!.MatchId;
        RunUntil(() =>
        {
            _animator.Update();
            _opponentBoard.Update(.1f);
            Move(_opponentBoard);
            // The order matters: Board can be read only in a game, and moves counts just those
            // that were accepted. The player quits or is marked absent right after their third
            // move.
            if (games.IsInGame && Board.IsPlaying && HasThought() && Move(Board) && ++moves == 3)
            {
                if (end == End.Quit) games.CurrentGameMode!.QuitGame();
                if (end == End.MarkedAbsent) MarkPlayerAsAbsent();
            }
            if (!Board.IsTurn) Assert.Null(Get<IBoardGameService>().PvPMatchService?.SecondsUntilOpponentIsGone);
            // Waits for both sides, because the final boards are compared below.
            return settlement.LastOutcome?.MatchId == duelId && !_opponentBoard.IsPlaying;
        });
        var result = ReadResult(duelId);
        Assert.Equal(result.Winner == Player.PlayerId, settlement.LastOutcome!.IsWon);
        Assert.Equal(result.Of(Player.PlayerId).Total, Player.Trophies);
        // Only duels between strangers bring the winner trophies; between friends the change isn't
        // positive.
        Assert.Equal(!areFriends, result.Of(result.Winner!).Change > 0);
        // Quitting or being absent makes Bo the winner. After a full match, both boards, which
        // computed the moves separately, must have reached the same position.
        if (end != End.Played) Assert.Equal("Bo", result.Winner);
        else Assert.Equal(_opponentBoard.State.GetHash(), Board.State.GetHash());
        _host.Run(1);
        Assert.Equal(GameMenu.GameOver, Get<UIService>().CurrentMenu);
        Assert.IsAssignableFrom<OnlineResults>(_host.Stage.Scenes.FindFirst<GameOverMenu>()!.CurrentView);
    }

    /// <summary>Marks the player as absent, as the cloud does after a long silence. The player learns of it after reconnecting.</summary>
    private static void MarkPlayerAsAbsent() =>
        Get<ICloud>().Documents.Write([DuelDocument.CreatePresenceWrite(Get<IPvPService>().GetDuel().Parameters.Terms!, Player.PlayerId, isPresent: false)]);

    private DuelResult ReadResult(string duelId)
    {
        DuelResult? result = null;
        _host.Run(async () => result = DuelDocument.ReadResult(await _cloud.Documents.Read(DuelDocument.GetPath(duelId))));
        return result!;
    }

    /// <param name="isNearlyOver">Whether both players can win with the pit next to their store, but not with the farthest one.</param>
    private async Task JoinAsOpponent(string[] boosts, Task<MatchConfig> search, bool isNearlyOver = false)
    {
        var match = await search;
        if (isNearlyOver)
        {
            // Let Bo begin, because a duel in which they never had a turn wouldn't count.
            match = match with { StartingPlayerId = "Bo" };
            using var database = new CloudDatabase(Path.Combine(_folder, "cloud.db"));
            await database.Run(session =>
            {
                // Merging replaces these three fields and keeps the rest of the match. Each side
                // has six pits followed by its store. The stone in pit 5 lands in the store and
                // reaches the target of 1, while the one in pit 0 only gets to pit 1.
                new DocumentTable(session).Write(DocumentWrite.Merge(DuelDocument.GetPath(match.MatchId!), new Dictionary<string, object?>
                {
                    [DuelDocument.Board] = new[] { 1, 1, 0, 0, 0, 1, 0, 1, 1, 0, 0, 0, 1, 0 },
                    [DuelDocument.TargetScore] = 1,
                    [FirestoreConstants.StartingPlayerIdFieldName] = "Bo",
                }));
                return true;
            });
        }
        // Read after the change above, so that Bo's board starts with the altered position and
        // target.
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(match.MatchId!)));
        await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, "Bo")]);
        var online = new OlderPvPMatchService(_cloud, terms, _opponentBoard);
        // Bo comes first on this board, as the player does on the game's. Move relies on its own
        // side being Players[0].
        var bo = new Player(_opponentBoard, 0);
        var player = new Player(_opponentBoard, 1);
        bo.Controller.Profile = new TestProfile("Bo");
        player.SetPvpOpponentController().Profile = new TestProfile(Player.PlayerId);
        _opponentBoard.SetPlayers(bo, player);
        bo.Stock = new DuelPowerups(PowerupRule.FromTerms(boosts), null);
        player.Stock = online.GetPowerups(player);
        // The ranges take slots 0 to 5 and 7 to 12, which leaves out the stores at 6 and 13.
        _opponentBoard.Begin(new()
        {
            Match = match with { BallCountGoal = terms.TargetScore, Player1SlotDesign = terms.Board[..6], Player2SlotDesign = terms.Board[7..13] },
            Ai = new(0, 1, 0, 0, 1, 0, 0, 0),
            Network = online.Network,
        });
    }

    /// <summary>Makes a random move, sometimes with a boost, whether or not it helps.</summary>
    private bool Move(BoardFlow board)
    {
        if (!board.IsTurn || board.ActivePlayer != board.Players[0]) return false;
        var player = board.Players[0];
        // Each boost that has a target is used with a chance of one in three, and the first one
        // chosen is the whole move. Targets are converted to slots seen from the player's side:
        // for side 1, slot 9 becomes (9 + 7) % 14 = 2.
        foreach (var powerup in player.Stock!.Powerups)
            if (_random.Next(3) == 0 && board.Powerups.FindTargets(player, powerup).ToArray() is { Length: > 0 } targets)
                return board.SubmitMove(new(player.Id, (targets[0] + 7 * player.Side) % 14, powerup));
        var stones = board.State.ToCounts();
        // Pits are numbered from the player's side too, so pit 2 of side 1 is slot 9. At least one
        // pit must hold a stone, or the lookup below fails.
        int[] filledPits = [.. Enumerable.Range(0, 6).Where(pit => stones[player.Side * 7 + pit] > 0)];
        return board.SubmitMove(new(player.Id, filledPits[_random.Next(filledPits.Length)]));
    }

    /// <summary>Runs the game until a condition is met. Stage time runs faster than real time, so the game pauses while the cloud is busy.</summary>
    private void RunUntil(Func<bool> condition) => _host.Await(() =>
    {
        // Waits for up to five seconds of real time before each check, and goes on even if the
        // cloud is still busy then.
        SpinWait.SpinUntil(static () => CloudDatabase.Unfinished == 0, TimeSpan.FromSeconds(5));
        return condition();
    });
}
