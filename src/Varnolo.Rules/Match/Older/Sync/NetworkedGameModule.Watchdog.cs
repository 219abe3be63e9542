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

    /// <param name="remainingRoundTime">The time left in the turn, as shown on the board.</param>
    public async void StartDisconnectTimeout(TimeSpan remainingRoundTime)
    {
        if (!IsGameActive || networkInterface is not { } network || RoundLength <= TimeSpan.Zero) return;
        StopDisconnectTimeout();
        var timeout = new CancellationTokenSource();
        _disconnectTimeout = timeout;
        try
        {
            var wait = remainingRoundTime + DisconnectBuffer;
            await Task.Delay(wait > TimeSpan.Zero ? wait : TimeSpan.Zero, Clock, timeout.Token);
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
        StartDisconnectTimeout(remainingRoundTime: turnEnd - Clock.GetUtcNow().UtcDateTime);
    }

    internal void StopDisconnectTimeout()
    {
        _disconnectTimeout?.Cancel();
        _disconnectTimeout = null;
    }

    private async Task LookForMove(BoardStateManager<TBoardState, TBoardMove> manager, INetworkInterface<TBoardMove> network)
    {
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
            if (manager.CurrentState.ActivePlayedId == playerId) OnLocalPlayerDisconnected?.Invoke();
            else OnOpponentDisconnected?.Invoke();
        }
        catch (Exception exception) when (exception is not OperationCanceledException)
        {
            if (manager == _boardStateManager) OnLocalPlayerDisconnected?.Invoke();
        }

        bool IsStillAwaited() => manager == _boardStateManager && manager.CurrentState.GetHash() == stateHash;
    }
}
