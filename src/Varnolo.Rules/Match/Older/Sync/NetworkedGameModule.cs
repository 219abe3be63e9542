using Varnolo.Core.Timing;

namespace Varnolo.Match.Older.Sync;

/// <summary>
/// Runs one match: applies and sends the moves made here, and waits for the opponent's. Without a connection, both
/// players' moves are made here. Everything runs on the main thread.
/// </summary>
/// <param name="networkInterface">Null for a match on this machine only.</param>
public sealed partial class NetworkedGameModule<TBoardState, TBoardMove>(
    IBoardRules<TBoardState, TBoardMove> boardRules, string playerId, INetworkInterface<TBoardMove>? networkInterface = null,
    Action<string, string>? report = null)
    where TBoardState : IBoardState where TBoardMove : IBoardMove<TBoardMove>
{
    /// <summary>The board of the match in progress, or null if there is none.</summary>
    private BoardStateManager<TBoardState, TBoardMove>? _boardStateManager;

    /// <summary>Raised when the match is over according to the rules.</summary>
    public event Action<string?>? OnGameOver;
    public event Action? OnOpponentAborted;

    /// <summary>Raised with the player who moves next.</summary>
    public event Action<string?>? OnAwaitPlayerMove;

    /// <summary>Raised when the opponent has sent a move that the rules don't allow.</summary>
    public event Action<TBoardState, TBoardMove>? OnStateSyncError;

    /// <summary>Raised when a move was applied and must be shown.</summary>
    public event Action<StateDiff<TBoardState, TBoardMove>>? OnMoveTriggered;

    public MatchConfig ActiveMatchConfig => boardRules.MatchConfig;
    public bool IsGameActive => _boardStateManager != null;

    private string MatchId => ActiveMatchConfig.MatchId ?? "";

    public void StartGame(MatchConfig matchConfig, TBoardState initialState)
    {
        boardRules.Configure(matchConfig);
        var manager = new BoardStateManager<TBoardState, TBoardMove>(initialState, boardRules, report);
        _boardStateManager = manager;
        manager.OnStateUpdate += (diff, local) => HandleBoardStateUpdate(manager, diff, local).LogFailure("[NetworkedGameModule] Could not send a move");
        OnAwaitPlayerMove?.Invoke(initialState.ActivePlayerId);
        AwaitMoveOnOpponentsTurn(initialState);
        if (networkInterface == null) return;
        networkInterface.SubscribeToOpponentAbort(MatchId, playerId, HandleOpponentAbort);
        // The first turn gets more time, because the opponent's board may appear later than this one.
        StartDisconnectTimeout(turnStart: Clock.GetUtcNow().UtcDateTime + DisconnectBuffer);
        networkInterface.ConnectToMatch(MatchId, playerId).LogFailure("[NetworkedGameModule] Could not mark this player as present in the match");
    }

    /// <summary>Returns whether the move was applied.</summary>
    public bool SubmitMove(TBoardMove move)
    {
        if (_boardStateManager != null) return _boardStateManager.ApplyAction(move, local: true);
        Log.Warning("Trying to submit move but no game active!");
        return false;
    }

    /// <summary>Replaces the board after a local change that wasn't a move.</summary>
    public void OverrideLocalState(TBoardState state)
    {
        if (_boardStateManager == null) return;
        _boardStateManager.InjectLocalState(state);
        AwaitMoveOnOpponentsTurn(state);
    }

    public void AbortMatch()
    {
        if (networkInterface != null && IsGameActive)
            networkInterface.AbortMatch(MatchId, playerId).LogFailure("[NetworkedGameModule] Could not tell the opponent that this player has left");
        Stop();
    }

    /// <summary>Called when the game is over on this board. The opponent's board finds that out itself.</summary>
    public void GameEnded() => Stop();

    private void Stop()
    {
        StopDisconnectTimeout();
        networkInterface?.UnsubscribeFromOpponentAbort();
        _boardStateManager = null;
    }

    private void HandleOpponentAbort()
    {
        if (!IsGameActive) return;
        Log.Info("[NetworkedGameManager] Opponent aborted match");
        OnOpponentAborted?.Invoke();
    }

    private async Task HandleBoardStateUpdate(BoardStateManager<TBoardState, TBoardMove> manager, StateDiff<TBoardState, TBoardMove> diff, bool local)
    {
        if (manager != _boardStateManager)
        {
            Log.Error("State received but no match is active");
            return;
        }
        // No player can be overdue while a move is being shown. The next turn has its own timeout.
        StopDisconnectTimeout();
        OnMoveTriggered?.Invoke(diff);
        if (local && networkInterface != null) await Send(manager, networkInterface, diff);
        // While the move was being sent, the player may have left the match.
        var isInMatch = manager == _boardStateManager;
        if (isInMatch && boardRules.IsOver(diff.ResultingState)) await FinishMatch();
        // This event is also raised after the last move, with the player whose turn it would be.
        OnAwaitPlayerMove?.Invoke(diff.ResultingState.ActivePlayerId);
        AwaitMoveOnOpponentsTurn(diff.ResultingState);
    }

    private async Task FinishMatch()
    {
        _boardStateManager = null;
        if (networkInterface != null) await networkInterface.CleanUpPlayerMatch(MatchId, playerId);
        OnGameOver?.Invoke(ActiveMatchConfig.MatchId);
    }

    private async Task Send(BoardStateManager<TBoardState, TBoardMove> manager, INetworkInterface<TBoardMove> network, IStateDiff diff)
    {
        try
        {
            await network.SyncState(MatchId, diff);
        }
        catch
        {
            // The match has gone on without this player, who was disconnected for too long.
            if (manager == _boardStateManager) OnLocalPlayerDisconnected?.Invoke();
            throw;
        }
    }

    /// <summary>If the match goes on and it's the opponent's turn on this board, starts waiting for their move, and applies it when it arrives.</summary>
    private void AwaitMoveOnOpponentsTurn(TBoardState state)
    {
        if (state.ActivePlayerId == playerId) return;
        var stateHash = state.GetHash();
        Log.Info($"[Networked Game Module-GetAndApplyRemoteMove] Hash: {stateHash}");
        if (networkInterface == null || _boardStateManager == null) return;
        // While this player's move was being sent, the board may have changed. In that case the next move is already being awaited.
        var hasBoardChanged = _boardStateManager.CurrentState.GetHash() != stateHash;
        if (hasBoardChanged) return;
        ReceiveMove(networkInterface, stateHash).LogFailure("[NetworkedGameModule] Could not read the opponent's move");
    }

    /// <summary>Waits for the opponent's move on the board with this hash, and applies it.</summary>
    private async Task ReceiveMove(INetworkInterface<TBoardMove> network, string stateHash)
    {
        TBoardMove move;
        try
        {
            move = await network.GetNextMove(MatchId, stateHash, default);
        }
        catch (OperationCanceledException)
        {
            return;
        }
        // Ignore the move if the board has changed in the meantime or the match is over.
        if (_boardStateManager is not { } manager || manager.CurrentState.GetHash() != stateHash) return;

        // It's the opponent's turn, so a move in the local player's name is invalid.
        var isApplied = move.PlayerId != playerId && manager.ApplyAction(move, local: false);
        if (!isApplied) OnStateSyncError?.Invoke(manager.CurrentState, move);
    }
}
