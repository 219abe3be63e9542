/*
 * Tests the timing of turns when the opponent's answer arrives at once but the animations are
 * still running. The constructor plays up to the same point for each test: the layout has been
 * shown and the player has moved late in their first turn. From there a test either finishes the
 * animations with ShowAll or leaves them running while real time passes. The network and the
 * random numbers are fixed, so nothing depends on chance.
 */
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>Tests a remote opponent who moves faster than the board can show the moves.</summary>
public sealed class RemoteOpponentTests : IDisposable
{
    private const float TurnSeconds = .2f;

    private readonly FakeBoardAnimator _animator = new() { Random = new FixedRandom() };
    private readonly InstantNetwork _network = new();
    private readonly BoardFlow _flow;
    private bool _isDisconnected;

    public RemoteOpponentTests()
    {
        _flow = new(_animator);
        Player[] players = [new(_flow, 0), new(_flow, 1)];
        players[0].Controller.Profile = new TestProfile("me");
        players[1].SetPvpOpponentController().Profile = new TestProfile("other");
        _flow.SetPlayers(players[0], players[1]);
        _flow.Exchange.OnDisconnected += () => _isDisconnected = true;
        int[] pits = [4, 4, 4, 4, 4, 4];
        _flow.Begin(new()
        {
            Match = new() { Player1Id = "me", Player2Id = "other", StartingPlayerId = "me", Player1SlotDesign = pits, Player2SlotDesign = pits },
            TimePerTurn = TurnSeconds,
            Network = _network,
            Ai = new(0, 1, 0, 0, 1, 0, 0, 0),
        });
        // The first turn begins after the layout has been shown.
        ShowAll();
        // Uses .18 of the .2 seconds. If the rest were carried over, the next turn would visibly
        // be too short.
        _flow.Update(TurnSeconds * .9f);
        Assert.True(_flow.SubmitMove(new("me", 0)));
        // Cleared so that the tests see just the disconnections that come after the first move.
        _isDisconnected = false;
    }

    [Fact]
    public void A_fast_move_by_the_opponent_does_not_shorten_the_players_next_turn()
    {
        ShowAll();
        Assert.True(_flow.IsOwnTurn);
        // The clock is back at the full turn, not at what was left from the last one.
        Assert.Equal(TurnSeconds, _flow.Clock.Remaining);
    }

    [Fact]
    public async Task Players_do_not_time_out_while_moves_are_being_shown()
    {
        // Waits .6 real seconds, three whole turns, without updating the animator, so the moves
        // are still being shown.
        await Task.Delay(TimeSpan.FromSeconds(3 * TurnSeconds), TestContext.Current.CancellationToken);
        Assert.False(_isDisconnected);
    }

    [Fact]
    public void A_move_after_the_end_of_the_match_reports_a_disconnection()
    {
        ShowAll();
        // From here on SyncState returns a failed task, so the next move can't be sent.
        _network.IsOver = true;
        _flow.SubmitMove(new("me", 1));
        Assert.True(_isDisconnected);
    }

    public void Dispose() => _flow.End();

    private void ShowAll()
    {
        while (!_animator.IsIdle) _animator.Update();
    }

    /// <summary>Returns a move for each board immediately, and accepts everything.</summary>
    private sealed class InstantNetwork : INetworkInterface<BoardMove>
    {
        public bool IsOver { get; set; }

        public Task<BoardMove> GetMoveDirectAsync(string matchId, string rootStateHash, TimeSpan timeout) => throw new MoveNotMadeException();
        /// <summary>
        /// Answers with a completed task and the same move for any board, so the opponent never has
        /// to think.
        /// </summary>
        public Task<BoardMove> GetNextMove(string matchId, string rootStateHash, CancellationToken cancellationToken) => Task.FromResult(new BoardMove("other", 0));
        public Task SyncState(string matchId, IStateDiff diff) => IsOver ? Task.FromException(new InvalidOperationException()) : Task.CompletedTask;
        public Task CleanUpPlayerMatch(string activeMatchId, string playerId) => Task.CompletedTask;
        public Task ConnectToMatch(string matchId, string playerId) => Task.CompletedTask;
        public Task AbortMatch(string matchId, string playerId) => Task.CompletedTask;
        public void SubscribeToOpponentAbort(string matchId, string localPlayerId, Action onAbort) { }
        public void UnsubscribeFromOpponentAbort() { }
    }

    /// <summary>Makes every animation last until an update ends it.</summary>
    private sealed class FixedRandom : System.Random
    {
        /// <summary>
        /// A result of 1 is never 0, so Begin queues each animation, and each update of the
        /// animator ends exactly one.
        /// </summary>
        public override int Next(int maxValue) => 1;
    }
}
