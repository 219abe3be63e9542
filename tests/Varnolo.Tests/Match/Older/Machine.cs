/*
 * Lets tests play older matches between machines over a network held in memory. Each Machine gives
 * its rules to a NetworkedGameModule and follows the board through the module's events.
 * FakeNetwork files every move under the hash of a board state, and machines ask for the next move
 * by that hash. The machines of a match therefore have to share one network and begin with the
 * same state.
 */
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;

namespace Varnolo.Tests.Match.Older;

/// <summary>One player's side of a match: the rules and the connection, without graphics.</summary>
internal sealed class Machine
{
    public Machine(string id, FakeNetwork fakeNetwork, TimeProvider? clock = null)
    {
        Id = id;
        // Without a clock the round length is zero. A test that passes its own clock gets rounds
        // of 20 seconds and decides when they run out.
        Module = new(Rules, id, fakeNetwork)
        {
            RoundLength = TimeSpan.FromSeconds(clock == null ? 0 : 20),
            DisconnectBuffer = TimeSpan.FromSeconds(15),
            Clock = clock ?? TimeProvider.System,
        };
        Module.OnMoveTriggered += diff =>
        {
            State = diff.ResultingState;
            // Breaking a tie changes the board outside a move, so the module is handed each new
            // state to keep it equal to State. The verdict is checked again until it is no longer
            // a tie.
            while (BoardVerdict.Judge(State, Target) is { IsTie: true })
            {
                State = BoardRules.BreakTie(State, [BallCollection.Pebble, BallCollection.Pebble]).State;
                Module.OverrideLocalState(State);
            }
        };
        Module.OnStateSyncError += (_, move) => RejectedMove = move;
    }

    public const int Target = 25;

    public string Id { get; }
    public BoardRules Rules { get; } = new();
    public NetworkedGameModule<BoardState, BoardMove> Module { get; }
    public BoardState State { get; private set; }
    public BoardMove? RejectedMove { get; private set; }

    public void Begin(string match, BoardState state)
    {
        // State is set before the start, so that a move event raised while starting isn't
        // overwritten.
        State = state;
        Module.StartGame(new() { Player1Id = "Ada", Player2Id = "Bo", MatchId = match }, state);
    }
}

/// <summary>Delivers the moves of each machine immediately.</summary>
internal sealed class FakeNetwork : INetworkInterface<BoardMove>
{
    private readonly Dictionary<string, BoardMove> _moves = [];
    private readonly Dictionary<string, TaskCompletionSource<BoardMove>> _waiters = [];

    /// <summary>Whether machines have to look up new moves, because they aren't notified of them.</summary>
    public bool SkipsNotifications { get; init; }

    public bool IsOffline { get; init; }

    public void Deliver(string hash, BoardMove move)
    {
        // The move is stored before a waiter resumes, because its continuation may run at once.
        // Removing the waiter ensures that it is completed only once.
        _moves[hash] = move;
        if (!SkipsNotifications && _waiters.Remove(hash, out var waiter)) waiter.SetResult(move);
    }

    public Task SyncState(string matchId, IStateDiff diff)
    {
        // The move passes through its JSON form, so the other machine receives only what the text
        // carries.
        if (!BoardMove.TryParse(diff.GetMoveJson(), out var move)) throw new FormatException(diff.GetMoveJson());
        Deliver(diff.GetRootHash(), move);
        return Task.CompletedTask;
    }

    public Task<BoardMove> GetNextMove(string matchId, string rootStateHash, CancellationToken cancellationToken)
    {
        // A move made earlier is returned at once. Otherwise the task stays open until Deliver
        // completes it, which doesn't happen when notifications are skipped.
        if (_moves.TryGetValue(rootStateHash, out var move)) return Task.FromResult(move);
        return (_waiters[rootStateHash] = new()).Task;
    }

    /// <summary>
    /// The two exceptions let the caller tell a broken connection from an opponent who hasn't moved
    /// yet.
    /// </summary>
    public Task<BoardMove> GetMoveDirectAsync(string matchId, string rootStateHash, TimeSpan timeout) =>
        IsOffline ? Task.FromException<BoardMove>(new IOException())
        : _moves.TryGetValue(rootStateHash, out var move) ? Task.FromResult(move)
        : Task.FromException<BoardMove>(new MoveNotMadeException());

    public Task CleanUpPlayerMatch(string activeMatchId, string playerId) => Task.CompletedTask;
    public Task ConnectToMatch(string matchId, string playerId) => Task.CompletedTask;
    public Task AbortMatch(string matchId, string playerId) => Task.CompletedTask;
    public void SubscribeToOpponentAbort(string matchId, string localPlayerId, Action onAbort) { }
    public void UnsubscribeFromOpponentAbort() { }
}
