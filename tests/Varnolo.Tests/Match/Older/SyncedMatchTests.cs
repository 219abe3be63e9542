using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;

namespace Varnolo.Tests.Match.Older;

/// <summary>Two machines play one match over a line that only carries what each of them says.</summary>
public class SyncedMatchTests
{
    [Fact]
    public void Both_boards_are_alike_after_every_move()
    {
        for (var seed = 0; seed < 200; seed++)
        {
            var (random, line) = (new System.Random(seed), new Line());
            var (ada, bo) = (new Machine("Ada", line), new Machine("Bo", line));
            Begin(ada, bo, random.Next(2) == 0 ? "Ada" : "Bo");
            for (var moves = 0; moves < 200 && BoardVerdict.Judge(ada.State, 25) is not { IsTie: false }; moves++)
            {
                var mover = ada.State.ActivePlayedId == "Ada" ? ada : bo;
                BoardMove[] choices = [.. PowerupRule.All.Select(static rule => rule.Id).Append(null)
                    .SelectMany(id => Enumerable.Range(0, BoardState.SlotCount).Select(slot => new BoardMove(mover.Id, slot, id)))
                    .Where(move => mover.Rules.IsMoveValid(mover.State, move))];
                BoardMove[] sows = [.. choices.Where(static move => move.IsSow)];
                if (sows.Length == 0) break;
                var chosen = random.Next(4) == 0 ? choices : sows;
                Assert.True(mover.Module.SubmitMove(chosen[random.Next(chosen.Length)]));
                Assert.Equal(ada.State.GetHash(), bo.State.GetHash());
            }
            Assert.Equal((null, null), (ada.Fault, bo.Fault));
        }
    }

    [Theory]
    [InlineData("Ada", 0, null)]
    [InlineData("Bo", 99, null)]
    [InlineData("Bo", 8, null)]
    [InlineData("Bo", 1, null)]
    [InlineData("Bo", 0, "boost_of_my_own")]
    public void Who_sends_what_is_not_allowed_is_found_out(string player, int slot, string? powerup)
    {
        var line = new Line();
        var (ada, bo) = (new Machine("Ada", line), new Machine("Bo", line));
        Begin(ada, bo, "Bo");
        line.Carry(ada.State.GetHash(), new(player, slot, powerup));
        Assert.Equal(new BoardMove(player, slot, powerup), ada.Fault);
    }

    [Theory]
    [InlineData("Bo", false, false, "the opponent")]
    [InlineData("Ada", false, false, "oneself")]
    [InlineData("Bo", false, true, "oneself")]
    [InlineData("Bo", true, false, null)]
    public void An_overdue_move_was_missed_or_somebody_is_gone(string first, bool wasMade, bool isCut, string? gone)
    {
        var (clock, line) = (new Timers(), new Line { IsDeaf = true, IsCut = isCut });
        var ada = new Machine("Ada", line, clock);
        string? found = null;
        ada.Module.OnOpponentDisconnected += () => found = "the opponent";
        ada.Module.OnLocalPlayerDisconnected += () => found = "oneself";
        Begin(ada, new("Bo", new Line()), first);
        var before = ada.State.GetHash();
        if (wasMade) line.Carry(before, new("Bo", 0));
        clock.Advance(TimeSpan.FromSeconds(49));
        Assert.Equal((null, before), (found, ada.State.GetHash()));
        clock.Advance(TimeSpan.FromSeconds(2));
        SpinWait.SpinUntil(() => (found, ada.State.GetHash() != before) == (gone, wasMade), TimeSpan.FromSeconds(5));
        Assert.Equal((gone, wasMade), (found, ada.State.GetHash() != before));
    }

    private static void Begin(Machine ada, Machine bo, string first)
    {
        var side = BoardStatePlayerSlots.Of([4, 0, 4, 4, 4, 4], 2, "Pebble");
        var match = new MatchConfig { Player1Id = "Ada", Player2Id = "Bo", MatchId = "One" };
        ada.Module.StartGame(match, new(first, side, side, 0));
        bo.Module.StartGame(match, new(first, side, side, 0));
        (ada.State, bo.State) = (new(first, side, side, 0), new(first, side, side, 0));
    }

    /// <summary>Time passes when the test says so.</summary>
    private sealed class Timers : TimeProvider
    {
        private readonly List<(DateTimeOffset Due, Action Ring, Timer Timer)> _timers = [];
        private DateTimeOffset _now = new(2030, 1, 1, 12, 0, 0, TimeSpan.Zero);

        public override DateTimeOffset GetUtcNow() => _now;

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            var timer = new Timer();
            if (dueTime >= TimeSpan.Zero) _timers.Add((_now + dueTime, () => callback(state), timer));
            return timer;
        }

        public void Advance(TimeSpan time)
        {
            _now += time;
            foreach (var due in _timers.Where(timer => timer.Due <= _now).ToArray())
            {
                _timers.Remove(due);
                if (!due.Timer.IsStopped) due.Ring();
            }
        }

        private sealed class Timer : ITimer
        {
            public bool IsStopped { get; private set; }

            public bool Change(TimeSpan dueTime, TimeSpan period) => true;

            public void Dispose() => IsStopped = true;

            public ValueTask DisposeAsync()
            {
                Dispose();
                return default;
            }
        }
    }

    private sealed class Machine
    {
        public Machine(string id, Line line, TimeProvider? clock = null)
        {
            Id = id;
            Module = new(Rules, id, line) { RoundLength = TimeSpan.FromSeconds(clock == null ? 0 : 20), DisconnectBuffer = TimeSpan.FromSeconds(15), Clock = clock ?? TimeProvider.System };
            Module.OnMoveTriggered += diff => State = diff.ResultingState;
            Module.OnStateSyncError += (_, move) => Fault = move;
        }

        public string Id { get; }
        public BoardRules Rules { get; } = new();
        public NetworkedGameModule<BoardState, BoardMove> Module { get; }
        public BoardState State { get; set; }
        public BoardMove? Fault { get; private set; }
    }

    private sealed class Line : INetworkInterface<BoardMove>
    {
        private readonly Dictionary<string, BoardMove> _moves = [];
        private readonly Dictionary<string, TaskCompletionSource<BoardMove>> _waiting = [];

        /// <summary>Nobody is told of new moves; they can only be looked up.</summary>
        public bool IsDeaf { get; init; }

        public bool IsCut { get; init; }

        public void Carry(string hash, BoardMove move)
        {
            _moves[hash] = move;
            if (!IsDeaf && _waiting.Remove(hash, out var waiting)) waiting.SetResult(move);
        }

        public Task SyncState(string matchId, IStateDiff diff)
        {
            Assert.True(BoardMove.TryParse(diff.GetMoveJson(), out var move));
            Carry(diff.GetRootHash(), move);
            return Task.CompletedTask;
        }

        public Task<BoardMove> GetNextMove(string matchId, string rootStateHash, CancellationToken cancellationToken)
        {
            if (_moves.TryGetValue(rootStateHash, out var move)) return Task.FromResult(move);
            return (_waiting[rootStateHash] = new()).Task;
        }

        public Task<BoardMove> GetMoveDirectAsync(string matchId, string rootStateHash, TimeSpan timeout) =>
            IsCut ? Task.FromException<BoardMove>(new IOException()) : _moves.TryGetValue(rootStateHash, out var move) ? Task.FromResult(move) : Task.FromException<BoardMove>(new MoveNotMadeException());
        public Task CleanUpPlayerMatch(string activeMatchId, string playerId) => Task.CompletedTask;
        public Task ConnectToMatch(string matchId, string playerId) => Task.CompletedTask;
        public Task AbortMatch(string matchId, string playerId) => Task.CompletedTask;
        public void SubscribeToOpponentAbort(string matchId, string localPlayerId, Action onAbort) { }
        public void UnsubscribeFromOpponentAbort() { }
    }
}
