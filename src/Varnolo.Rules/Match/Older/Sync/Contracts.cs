namespace Varnolo.Match.Older.Sync;

/// <summary>A board that two machines keep in sync. Equal boards have equal hashes.</summary>
public interface IBoardState
{
    string GetHash();

    /// <summary>The player whose turn it is.</summary>
    string? ActivePlayerId { get; }

    string ToJson();
}

public interface IBoardMove<TBoardMove>
{
    string? PlayerId { get; }

    /// <summary>When the move was received.</summary>
    DateTime? Timestamp { get; }

    TBoardMove WithTimestamp(DateTime time);

    string ToJson();
}

public interface IBoardRules<TBoardState, TBoardMove>
{
    bool IsMoveValid(TBoardState state, TBoardMove move);
    TBoardState ApplyMove(TBoardState state, TBoardMove move);

    /// <summary>Whether the match is over with this board.</summary>
    bool IsOver(TBoardState state);

    void Configure(MatchConfig config);
    MatchConfig MatchConfig { get; }
}

/// <summary>The data that is sent for a move.</summary>
public interface IStateDiff
{
    string GetRootHash();
    string GetResultingHash();
    string GetMoveJson();
    string GetRootStateJson();
    string GetResultingStateJson();
    string? PlayerId { get; }
}

/// <summary>A move with the boards before and after it.</summary>
/// <param name="StateUpdateAction">The move.</param>
public readonly record struct StateDiff<TBoardState, TBoardMove>(TBoardState RootState, TBoardState ResultingState, TBoardMove StateUpdateAction) : IStateDiff
    where TBoardState : IBoardState where TBoardMove : IBoardMove<TBoardMove>
{
    public string? PlayerId => StateUpdateAction.PlayerId;

    public string GetRootHash() => RootState.GetHash();
    public string GetResultingHash() => ResultingState.GetHash();
    public string GetMoveJson() => StateUpdateAction.ToJson();
    public string GetRootStateJson() => RootState.ToJson();
    public string GetResultingStateJson() => ResultingState.ToJson();
}

/// <summary>The connection to the opponent's machine. Moves are requested by the hash of the board on which they are made.</summary>
public interface INetworkInterface<TBoardMove>
{
    /// <summary>Reads a move that may have been made already. Throws <see cref="MoveNotMadeException"/> if it hasn't.</summary>
    /// <param name="timeout">How long reading may take.</param>
    Task<TBoardMove> GetMoveDirectAsync(string matchId, string rootStateHash, TimeSpan timeout);

    /// <summary>Completes when the move is stored.</summary>
    Task SyncState(string matchId, IStateDiff diff);

    /// <summary>Waits until the move is made. A new call cancels the previous one.</summary>
    Task<TBoardMove> GetNextMove(string matchId, string rootStateHash, CancellationToken cancellationToken);
    Task CleanUpPlayerMatch(string activeMatchId, string playerId);
    Task ConnectToMatch(string matchId, string playerId);
    Task AbortMatch(string matchId, string playerId);
    void SubscribeToOpponentAbort(string matchId, string localPlayerId, Action onAbort);
    void UnsubscribeFromOpponentAbort();
}
