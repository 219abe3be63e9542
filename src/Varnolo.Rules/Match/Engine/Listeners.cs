namespace Varnolo.Match.Engine;

/// <summary>Follows a match move by move, at the speed at which it's shown.</summary>
public interface IMoveListener
{
    /// <summary>The type of moves to be notified of, or <see cref="MoveType.All"/>.</summary>
    string MoveListenerType { get; }

    void OnMove(ProcessedMove processedMove);

    /// <summary>Whether the listener is busy. While any listener is busy, no listener is notified of the next move.</summary>
    bool IsBusy { get; }
}

/// <summary>Notified of the board after each move, once all move listeners have been notified of the move.</summary>
public interface IBoardStateChangeListener
{
    void OnBoardStateChange(BoardStateData boardState);
}

/// <summary>Notified as soon as a round's phase changes, before the moves are.</summary>
public interface IRoundPhaseChangeListener
{
    void OnRoundPhaseChange(RoundPhase oldPhase, RoundPhase newPhase);
}

/// <summary>Submits moves. The core match service only accepts moves from registered submitters.</summary>
public interface IMoveSubmitter
{
    bool CanSubmitMove(Move move);
    bool TrySubmitMove(Move move, bool forceMove = false);
}

/// <summary>Submits the moves of players and bots on this machine.</summary>
public interface IInputController : Core.Services.IService, IMoveSubmitter
{
    /// <summary>Raised with the selected boost, or with null when it was used or deselected.</summary>
    event Action<string?>? SelectedBoostChanged;

    /// <summary>The boost that the next tap on a pit uses. It's deselected as soon as any move is shown.</summary>
    string? SelectedBoost { get; }

    /// <summary>Submits a move of the remote opponent, if it's one that an opponent is allowed to make.</summary>
    bool TrySubmitRemoteMove(Move move, bool forceMove = false);
}
