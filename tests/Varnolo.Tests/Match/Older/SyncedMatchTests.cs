/*
 * Connects two machines with the older board through a fake network and checks that they agree on
 * the board, reject illegal moves and notice an overdue one. The first test plays seeded duels in
 * SyncedTrial. The others use Begin to give both machines the same board, then put moves on the
 * network themselves or let time pass on ManualClock.
 */
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Match.Older;

/// <summary>Tests a match between two machines over a connection that only carries their moves.</summary>
public class SyncedMatchTests
{
    /// <summary>The trial throws if the boards differ. The sum ensures that the players have used powerups.</summary>
    [Fact]
    public void Both_players_and_the_referee_have_the_same_board_after_every_move() => Assert.True(Enumerable.Range(0, 200).Sum(SyncedTrial.Play) > 200);

    /// <summary>
    /// The cases are a move out of turn, a slot beyond the 14 of the board, two slots without
    /// stones (8 and 1) and a powerup that the terms don't contain.
    /// </summary>
    [Theory]
    [InlineData("Ada", 0, null)]
    [InlineData("Bo", 99, null)]
    [InlineData("Bo", 8, null)]
    [InlineData("Bo", 1, null)]
    [InlineData("Bo", 0, "boost_of_my_own")]
    public void Sending_an_illegal_move_loses_the_match(string player, int slot, string? powerup)
    {
        var fakeNetwork = new FakeNetwork();
        var ada = new Machine("Ada", fakeNetwork);
        var bo = new Machine("Bo", fakeNetwork);
        Begin(ada, bo, "Bo");
        // Puts the move straight on the network, so that Bo's own machine can't refuse it first.
        fakeNetwork.Deliver(ada.State.GetHash(), new(player, slot, powerup));
        Assert.Equal(new BoardMove(player, slot, powerup), ada.RejectedMove);

        // Describes the board that Begin sets up: six pits and a store of 2 for each side. The
        // record is empty, so the referee judges the move on this board.
        var terms = new DuelTerms
        {
            MatchId = "One",
            Player1 = "Ada",
            Player2 = "Bo",
            StartingPlayer = "Bo",
            Board = [4, 0, 4, 4, 4, 4, 2, 4, 0, 4, 4, 4, 4, 2],
            AfterDraw = [],
        };
        var referee = new OlderReferee(terms, started: default, new Dictionary<string, RecordedMove>(), outageEnd: default, now: default);
        Assert.Equal(MoveVerdict.Illegal, referee.Judge("Bo", ada.State.GetHash(), new(player, slot, powerup), out _));
    }

    [Theory]
    [InlineData("Bo", false, false, "the opponent")]
    [InlineData("Ada", false, false, "the local player")]
    [InlineData("Bo", false, true, "the local player")]
    [InlineData("Bo", true, false, null)]
    public void An_overdue_move_is_looked_up_before_anyone_counts_as_disconnected(string startingPlayer, bool wasMade, bool isOffline, string? expected)
    {
        var clock = new ManualClock();
        // Without notifications, Ada's machine can learn of a delivered move only by looking it
        // up.
        var fakeNetwork = new FakeNetwork { SkipsNotifications = true, IsOffline = isOffline };
        var ada = new Machine("Ada", fakeNetwork, clock);
        string? disconnected = null;
        ada.Module.OnOpponentDisconnected += () => disconnected = "the opponent";
        ada.Module.OnLocalPlayerDisconnected += () => disconnected = "the local player";
        Begin(ada, new("Bo", new FakeNetwork()), startingPlayer);
        var previousHash = ada.State.GetHash();
        if (wasMade) fakeNetwork.Deliver(previousHash, new("Bo", 0));
        // 49 seconds must have no effect. The 2 seconds added below pass the limit.
        clock.Advance(TimeSpan.FromSeconds(49));
        Assert.Null(disconnected);
        Assert.Equal(previousHash, ada.State.GetHash());
        clock.Advance(TimeSpan.FromSeconds(2));
        // The lookup may finish after Advance returns, so this waits for both values. If they
        // never match, the assertions below show which one is wrong.
        SpinWait.SpinUntil(() => (disconnected, ada.State.GetHash() != previousHash) == (expected, wasMade), TimeSpan.FromMinutes(1));
        Assert.Equal(expected, disconnected);
        Assert.Equal(wasMade, ada.State.GetHash() != previousHash);
    }

    private static void Begin(Machine ada, Machine bo, string startingPlayer)
    {
        var side = BoardStatePlayerSlots.Of([4, 0, 4, 4, 4, 4], 2, "Pebble");
        foreach (var machine in (Machine[])[ada, bo]) machine.Begin("One", new(startingPlayer, side, side, 0));
    }

    /// <summary>A clock that the test controls.</summary>
    private sealed class ManualClock : TimeProvider
    {
        private readonly List<(DateTimeOffset Due, Action Callback, Timer Timer)> _timers = [];
        private DateTimeOffset _now = new(2030, 1, 1, 12, 0, 0, TimeSpan.Zero);

        public override DateTimeOffset GetUtcNow() => _now;

        /// <summary>
        /// A negative due time, such as an infinite timeout, is never queued. The period is
        /// ignored, so a timer fires at most once.
        /// </summary>
        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            var timer = new Timer();
            if (dueTime >= TimeSpan.Zero) _timers.Add((_now + dueTime, () => callback(state), timer));
            return timer;
        }

        public void Advance(TimeSpan time)
        {
            _now += time;
            // Iterates over a copy, because callbacks may create timers. Those wait for the next
            // Advance, even if they are already due.
            foreach (var due in _timers.Where(timer => timer.Due <= _now).ToArray())
            {
                _timers.Remove(due);
                // An earlier callback in this loop may have disposed of the timer.
                if (!due.Timer.IsStopped) due.Callback();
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
}
