using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using OnlinePlayer = Varnolo.Tests.Online.OnlinePlayer;

namespace Varnolo.Tests.Match;

/// <summary>The whole game plays against somebody else in the same cloud.</summary>
public sealed class OnlineDuelTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly OnlineOptions _options = OnlineOptions.Current;
    private readonly EmbeddedCloud _cloud;
    private readonly OnlinePlayer _other;
    private GameRun _run;

    public OnlineDuelTests()
    {
        var file = Path.Combine(_folder, "cloud.db");
        OnlineOptions.Current = new(CloudFile: file);
        _run = Start();
        _run.Host.Run(_run.Get<IGameStateService>().SaveImmediate);
        _cloud = new(file, Path.Combine(_folder, "other.json"));
        _cloud.Account.SignInAnonymously(default).Wait();
        _cloud.Documents.Set(CloudPath.Of(FirestoreConstants.UserSavesCollectionName, "Bo"), new { multiplayerProfile = new { Name = "Bo", Trophies = 40 } })
            .Wait();
        _other = new(_cloud.Documents, _cloud.Functions, "Bo", 3);
    }

    private static IServiceRegistry Board => ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;

    private static IVarnoloCoreService Core => Board.GetService<IVarnoloCoreService>()!;

    private IPvPService Duels => _run.Get<IPvPService>();

    [Fact]
    public void A_duel_ends_alike_on_both_sides_and_pays_what_the_cloud_has_booked()
    {
        var lives = _run.Get<Lives>().Count;
        Find(() => _run.Get<MatchmakingManager>().FindMatch("", 30), _other.Enter());
        Assert.Equal("Bo", Duels.GetDuel().OpponentProfile!.Username);
        Assert.True(Duels.LaunchPvPMatch());
        PlayToTheEnd(outageAfterMoves: 2);

        var settlement = _run.Get<DuelSettlement>();
        RunUntil(() => settlement.LastOutcome != null);
        var outcome = settlement.LastOutcome!;
        var result = Result;
        Assert.Equal((result.Winner == _run.Player.PlayerId, result.Of(_run.Player.PlayerId)), (outcome.IsWon, (outcome.Change, outcome.Total)));
        Assert.Equal((outcome.Total, outcome.IsWon ? lives : lives - 1), (_run.Player.Trophies, _run.Get<Lives>().Count));
        Assert.Equal(Seat.Turn(_other.Board!.Stones), Stones);
    }

    [Fact]
    public void Who_quits_the_game_in_a_duel_against_a_bot_has_lost_it()
    {
        _run.Host.Run(() => _run.Get<ICloud>().Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.SettleBotDuel,
            new Dictionary<string, object?>
            {
                [FirebaseFunctionParameterConstants.QueuePlayerId] = _run.Player.PlayerId,
                ["matchId"] = "won",
                ["isWon"] = true,
            }));
        _run.Player.SetTrophies(30);
        var isFound = false;
        Duels.SubscribeToMatchFound(() => isFound = true);
        _run.Get<MatchmakingManager>().FindMatch("", 0);
        RunUntil(() => isFound);
        Assert.True(Duels.LaunchPvPMatch());
        var held = _run.Player.HeldDuelId;
        _run.Leave();

        _run = Start();
        RunUntil(() => _run.Player.LastDuelId == held);
        Assert.Equal(20, _run.Player.Trophies);
    }

    [Fact]
    public void What_the_referee_refuses_is_taken_back_without_an_end()
    {
        var friends = _run.Get<IPwFService>();
        Find(friends.PayWithFree, EnterRoom(friends));
        Assert.True(Duels.LaunchPvPMatch());
        RunUntil(() => IsOwnTurn);

        // A move that was made on another board than the referee's: to him it comes from an empty hand.
        var before = Stones;
        var isCorrected = false;
        var line = _run.Get<INetworkAdaptor>();
        line.OnCorrected += () => isCorrected = true;
        line.SubmitRemoteMove(new(MoveType.Boost, BoostMoves.Create(BoostType.Swap, _run.Player.PlayerId, 1, Core.LastGameMatchData!.MatchParameters)!));
        RunUntil(() => isCorrected && !Core.AreListenersBusy());
        Assert.Equal(before, Stones);
        Assert.True(_run.Get<IBoardGameService>().IsMatchRunning);
        PlayToTheEnd();
        Assert.Equal(Seat.Turn(_other.Board!.Stones), Stones);
    }

    public void Dispose()
    {
        _other.Dispose();
        _run.Dispose();
        _cloud.Dispose();
        OnlineOptions.Current = _options;
        TestFolder.Delete(_folder);
    }

    private GameRun Start()
    {
        var run = new GameRun(Directory.CreateDirectory(Path.Combine(_folder, "game")).FullName);
        run.Host.Run(() => run.Host.Stage.Scenes.Load(BoardScene.BuildIndex).Done);
        run.Host.Run(() => Task.WhenAll(run.Get<GameEvent>().Initialize(), run.Get<IBoardGameService>().Initialize()));
        run.Host.Run(() => Board.GetService<IMatchController>()!.Initialize());
        run.Host.Run(() => Task.WhenAll(run.Get<DuelSettlement>().Initialize(), run.Get<IPwFService>().Initialize()));
        return run;
    }

    /// <summary>What the cloud has told the other side.</summary>
    private DuelResult Result => _other.Result.GetAwaiter().GetResult();

    private int[] Stones => Core.LastGameMatchData.TryGetLastBoardState(out var board) ? [.. board.Slots.Select(static slot => slot.StoneCount)] : [];

    private bool IsOwnTurn => !Core.AreListenersBusy() && Board.GetService<IMatchStateService>()!.IsWaitingForMove
        && Core.LastGameMatchData.TryGetLastTurn(out var turn) && turn.TurnPlayerId == _run.Player.PlayerId;

    private async Task EnterRoom(IPwFService friends)
    {
        await Task.Yield();
        while (string.IsNullOrEmpty(friends.RoomID)) await Task.Delay(5);
        await _other.Enter(friends.RoomID);
    }

    private void Find(Action search, Task enter)
    {
        var isFound = false;
        Duels.SubscribeToMatchFound(() => isFound = true);
        search();
        var match = Task.Run(async () =>
        {
            await enter;
            await _other.Play(await _other.WaitForMatch());
        });
        RunUntil(() => isFound && match.IsCompleted);
        match.GetAwaiter().GetResult();
    }

    private void PlayToTheEnd(int outageAfterMoves = -1)
    {
        var input = Board.GetService<IInputController>()!;
        var conditions = _run.Get<CloudConditions>();
        var moves = 0;
        var isLost = false;
        RunUntil(() =>
        {
            if (isLost && !Core.AreListenersBusy()) conditions.IsOffline = false;
            if (!IsOwnTurn) return !_run.Get<IBoardGameService>().IsMatchRunning && _other.Result.IsCompleted;
            // The move is shown at once and reaches the others when the line is back.
            if (moves++ == outageAfterMoves)
            {
                conditions.IsOffline = true;
                _run.Get<INetworkAdaptor>().OnPlayerDisconnected += () => isLost = true;
            }
            for (var slot = 0; slot < 6; slot++)
                if (input.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = _run.Player.PlayerId, SlotIndex = slot, StoneCount = Stones[slot] })))
                    break;
            return false;
        });
    }

    /// <summary>The stage's time runs faster than the clock, and the cloud needs some of the clock's.</summary>
    private void RunUntil(Func<bool> condition)
    {
        for (var patience = System.Diagnostics.Stopwatch.StartNew(); !condition(); Thread.Sleep(1))
        {
            Assert.True(patience.Elapsed.TotalSeconds < 60, "It takes too long");
            _run.Host.Step(3);
        }
    }
}
