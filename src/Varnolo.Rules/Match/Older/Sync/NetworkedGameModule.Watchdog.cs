namespace Varnolo.Match.Older.Sync;

/// <summary>Thrown if the requested move hasn't been made.</summary>
public sealed class MoveNotMadeException() : Exception("The move was not made");

/// <summary>
/// Checks once for an overdue move. If the move was made and only missed here, it's applied. Otherwise the player who had
/// to move has disconnected, or this machine has lost its connection.
/// </summary>
public sealed partial class NetworkedGameModule<TBoardState, TBoardMove>
{
    private CancellationTokenSource? _disconnectTimeout;

    public event Action? OnOpponentDisconnected;
    public event Action? OnLocalPlayerDisconnected;

    /// <summary>The time limit for a turn. Without one, no move is ever overdue.</summary>
    public TimeSpan RoundLength { get; init; }

    /// <summary>How long after the end of its turn a move can still arrive.</summary>
    public TimeSpan DisconnectBuffer { get; init; }

    public TimeProvider Clock { get; init; } = GameClock.Instance;

    /// <summary>Checks for the move when the turn is over, and no earlier.</summary>
    /// <param name="timeLeftInTurn">As shown on the board.</param>
    public async void StartDisconnectTimeout(TimeSpan timeLeftInTurn)
    {
        if (!IsGameActive || networkInterface is not { } network || RoundLength <= TimeSpan.Zero) return;
        StopDisconnectTimeout();
        var timeout = new CancellationTokenSource();
        _disconnectTimeout = timeout;
        try
        {
            var timeUntilOverdue = timeLeftInTurn + DisconnectBuffer;
            if (timeUntilOverdue < TimeSpan.Zero) timeUntilOverdue = TimeSpan.Zero;
            await Task.Delay(timeUntilOverdue, Clock, timeout.Token);
            if (_disconnectTimeout == timeout) _disconnectTimeout = null;
            if (_boardStateManager is { } manager) await LookForMove(manager, network);
        }
        catch (OperationCanceledException) { }
        catch (Exception exception)
        {
            Log.Exception(exception, "[NetworkedGameModule] Could not check for an overdue move");
        }
    }

    internal void StartDisconnectTimeout(DateTime turnStart)
    {
        var turnEnd = turnStart + RoundLength;
        StartDisconnectTimeout(timeLeftInTurn: turnEnd - Clock.GetUtcNow().UtcDateTime);
    }

    internal void StopDisconnectTimeout()
    {
        _disconnectTimeout?.Cancel();
        _disconnectTimeout = null;
    }

    private async Task LookForMove(BoardStateManager<TBoardState, TBoardMove> manager, INetworkInterface<TBoardMove> network)
    {
        var isOwnTurn = manager.CurrentState.ActivePlayerId == playerId;
        var stateHash = manager.CurrentState.GetHash();
        try
        {
            var move = await network.GetMoveDirectAsync(MatchId, stateHash, DisconnectBuffer);
            if (IsStillAwaited()) manager.ApplyAction(move, local: false);
        }
        catch (MoveNotMadeException)
        {
            // If a move has arrived in the meantime, this result no longer matters.
            if (!IsStillAwaited()) return;
            if (isOwnTurn) OnLocalPlayerDisconnected?.Invoke();
            else OnOpponentDisconnected?.Invoke();
        }
        catch (Exception exception) when (exception is not OperationCanceledException)
        {
            // The read failed, so this machine has lost its connection. That doesn't depend on whose turn it is.
            if (IsSameMatch()) OnLocalPlayerDisconnected?.Invoke();
        }

        bool IsSameMatch() => manager == _boardStateManager;
        bool IsStillAwaited() => IsSameMatch() && manager.CurrentState.GetHash() == stateHash;
    }
}
