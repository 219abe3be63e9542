namespace Varnolo.Match.Engine;

/// <summary>Follows a match move by move, at the pace at which it is shown.</summary>
public interface IMoveListener
{
    /// <summary>The type of moves it hears of; <see cref="MoveType.All"/> for every one.</summary>
    string MoveListenerType { get; }

    void OnMove(ProcessedMove processedMove);

    /// <summary>While any listener is busy, everybody waits for the next move.</summary>
    bool IsBusy { get; }
}

/// <summary>Hears of the board after each move, once all move listeners have heard of the move.</summary>
public interface IBoardStateChangeListener
{
    void OnBoardStateChange(BoardStateData boardState);
}

/// <summary>Hears of a round's phases the moment they change, ahead of the moves.</summary>
public interface IRoundPhaseChangeListener
{
    void OnRoundPhaseChange(RoundPhase oldPhase, RoundPhase newPhase);
}

/// <summary>Who makes moves: the core match service takes them only from those it knows.</summary>
public interface IMoveSubmitter
{
    bool CanSubmitMove(Move move);
    bool TrySubmitMove(Move move, bool forceMove = false);
}

/// <summary>The hand of whoever plays on this machine, person or bot.</summary>
public interface IInputController : Core.Services.IService, IMoveSubmitter
{
    /// <summary>Raised with the boost that was selected, or null when it was used or put down.</summary>
    event Action<string?>? SelectedBoostChanged;

    /// <summary>The boost that the next tap on a pit plays. Whatever is shown next puts it down, so its marks never outlive it.</summary>
    string? SelectedBoost { get; }

    /// <summary>Takes a move of the opponent on a far machine, and only what an opponent may do.</summary>
    bool TrySubmitRemoteMove(Move move, bool forceMove = false);
}
