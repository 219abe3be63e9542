namespace Varnolo.Match.Older.Sync;

/// <summary>Nobody has made the move that was asked for.</summary>
public sealed class MoveNotMadeException() : Exception("The move was not made");

/// <summary>
/// Looks once for a move that is overdue. If it was only missed, it is played; else whoever had to make it is gone, or
/// this machine has lost its line.
/// </summary>
public sealed partial class NetworkedGameModule<TBoardState, TBoardMove>
{
    private CancellationTokenSource? _disconnectTimeout;

    public event Action? OnOpponentDisconnected;
    public event Action? OnLocalPlayerDisconnected;

    /// <summary>The time for a turn. Without it nobody is ever overdue.</summary>
    public TimeSpan RoundLength { get; init; }

    /// <summary>What everybody gets on top.</summary>
    public TimeSpan DisconnectBuffer { get; init; }

    public TimeProvider Clock { get; init; } = GameClock.Instance;

    /// <param name="remainingRoundTime">What is left of the turn as the board shows it.</param>
    public async void StartDisconnectTimeout(TimeSpan remainingRoundTime)
    {
        if (!IsGameActive || networkInterface is not { } line || RoundLength <= TimeSpan.Zero) return;
        StopDisconnectTimeout();
        var timeout = _disconnectTimeout = new();
        try
        {
            var wait = remainingRoundTime + DisconnectBuffer;
            await Task.Delay(wait > TimeSpan.Zero ? wait : TimeSpan.Zero, Clock, timeout.Token);
            if (_disconnectTimeout == timeout) _disconnectTimeout = null;
            if (_boardStateManager is { } manager) await LookForMove(manager, line);
        }
        catch (OperationCanceledException) { }
        catch (Exception exception)
        {
            Log.Exception(exception, "[NetworkedGameModule] Nobody knows whether the opponent is still there");
        }
    }

    internal void StartDisconnectTimeout(DateTime lastMove) => StartDisconnectTimeout(lastMove + RoundLength - Clock.GetUtcNow().UtcDateTime);

    internal void StopDisconnectTimeout()
    {
        _disconnectTimeout?.Cancel();
        _disconnectTimeout = null;
    }

    private async Task LookForMove(BoardStateManager<TBoardState, TBoardMove> manager, INetworkInterface<TBoardMove> line)
    {
        var moveToGet = manager.CurrentState.GetHash();
        try
        {
            var move = await line.GetMoveDirectAsync(MatchId, moveToGet, DisconnectBuffer);
            if (IsStillAwaited()) manager.ApplyAction(move, local: false);
        }
        catch (MoveNotMadeException)
        {
            // A move that came during the look has made this one's answer worthless.
            if (!IsStillAwaited()) return;
            (manager.CurrentState.ActivePlayedId != playerId ? OnOpponentDisconnected : OnLocalPlayerDisconnected)?.Invoke();
        }
        catch (Exception exception) when (exception is not OperationCanceledException)
        {
            if (manager == _boardStateManager) OnLocalPlayerDisconnected?.Invoke();
        }

        bool IsStillAwaited() => manager == _boardStateManager && manager.CurrentState.GetHash() == moveToGet;
    }
}
