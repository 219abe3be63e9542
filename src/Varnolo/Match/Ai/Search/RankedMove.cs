using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>A move that could be made, what it leads to and what that is worth.</summary>
public sealed class RankedMove(Move move, BoardStateData resultingBoardState, MatchData resultingMatchData)
{
    public Move Move { get; } = move;

    /// <summary>The board right after the move, before captures and the like.</summary>
    public BoardStateData ResultingBoardState { get; } = resultingBoardState;

    /// <summary>The match after the move and the rules. A search adds the turn that follows.</summary>
    public MatchData ResultingMatchData { get; } = resultingMatchData;

    /// <summary>Higher is better for the player who is searched for.</summary>
    public float HeuristicScore { get; internal set; }

    // The flags speak of the last turn. Where a search looked on, that is the other one's, still empty.
    public bool IsOver() => LastTurnHas(MoveType.ScoreVictory);

    public bool HasCaptureOrExtraMove() => LastTurnHas(MoveType.Capture) || LastTurnHas(MoveType.ExtraMove);

    public bool HasBoost() => LastTurnHas(MoveType.Boost);

    internal bool IsGameOver() => LastTurnHas(MoveType.ScoreVictory) || LastTurnHas(MoveType.EmptyBoardSide);

    /// <summary>Whether the same player moves on.</summary>
    internal bool IsContinueOrExtraMove() => LastTurnHas(MoveType.ExtraMove) || LastTurnHas(MoveType.ContinueMove);

    private bool LastTurnHas(string moveType) => ResultingMatchData.TryGetLastTurn(out var turn) && turn.TurnContainsMove(moveType, out _);
}
