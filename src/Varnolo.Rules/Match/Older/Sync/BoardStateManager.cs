namespace Varnolo.Match.Older.Sync;

/// <summary>This machine's copy of the board of one match. All moves are applied to it here.</summary>
/// <param name="report">Receives the last board and the last move, for crash reports.</param>
internal sealed class BoardStateManager<TBoardState, TBoardMove>(
    TBoardState initialState, IBoardRules<TBoardState, TBoardMove> boardRules, Action<string, string>? report = null)
    where TBoardState : IBoardState where TBoardMove : IBoardMove<TBoardMove>
{
    public TBoardState CurrentState { get; private set; } = initialState;

    /// <summary>Raised for each move that was applied, with whether it was made on this machine.</summary>
    public event Action<StateDiff<TBoardState, TBoardMove>, bool>? OnStateUpdate;

    /// <summary>Replaces the board without raising an event.</summary>
    public void InjectLocalState(TBoardState state) => CurrentState = state;

    /// <summary>Applies a move. Returns false if the rules don't allow it or it doesn't change the board.</summary>
    public bool ApplyAction(TBoardMove move, bool local)
    {
        if (!boardRules.IsMoveValid(CurrentState, move)) return false;
        var rootState = CurrentState;
        CurrentState = boardRules.ApplyMove(rootState, move);
        report?.Invoke("LastBoardState", CurrentState.ToJson());
        report?.Invoke("LastBoardAction", move.ToJson());
        if (CurrentState.GetHash() == rootState.GetHash())
        {
            Log.Warning($"Move did not result in a state change {move.ToJson()}");
            return false;
        }
        OnStateUpdate?.Invoke(new(rootState, CurrentState, move), local);
        return true;
    }
}
