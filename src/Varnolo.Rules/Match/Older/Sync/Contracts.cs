namespace Varnolo.Match.Older.Sync;

/// <summary>A board that two machines keep alike. Equal boards have equal hashes.</summary>
public interface IBoardState
{
    string GetHash();

    /// <summary>Whose turn it is.</summary>
    string? ActivePlayedId { get; }

    string ToJson();
}

public interface IBoardMove<TBoardMove>
{
    string? PlayerId { get; }

    /// <summary>When it was received.</summary>
    DateTime? Timestamp { get; }

    TBoardMove WithTimestamp(DateTime time);

    string ToJson();
}

public interface IBoardRules<TBoardState, TBoardMove>
{
    bool IsMoveValid(TBoardState state, TBoardMove move);
    TBoardState ApplyMove(TBoardState state, TBoardMove move);

    /// <summary>The match is over with this board.</summary>
    bool IsOver(TBoardState state);

    void Configure(MatchConfig config);
    MatchConfig MatchConfig { get; }
}

/// <summary>What is sent of a move.</summary>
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

/// <summary>The line to the opponent's machine. A move is asked for by the hash of the board that it was made on.</summary>
public interface INetworkInterface<TBoardMove>
{
    /// <summary>Reads once, without waiting for a move that is not there yet.</summary>
    Task<TBoardMove> GetMoveDirectAsync(string matchId, string rootStateHash, TimeSpan timeout);

    /// <summary>Ends when the move is stored.</summary>
    Task SyncState(string matchId, IStateDiff diff);

    /// <summary>Waits for the move; a new wait cancels the one before.</summary>
    Task<TBoardMove> GetNextMove(string matchId, string rootStateHash, CancellationToken cancellationToken);
    Task CleanUpPlayerMatch(string activeMatchId, string playerId);
    Task ConnectToMatch(string matchId, string playerId);
    Task AbortMatch(string matchId, string playerId);
    void SubscribeToOpponentAbort(string matchId, string localPlayerId, Action onAbort);
    void UnsubscribeFromOpponentAbort();
}
