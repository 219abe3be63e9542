using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Engine;

/// <summary>How a match ended.</summary>
public static class MatchResultsOperations
{
    /// <summary>The types of moves that finish a match. There is only one.</summary>
    public static readonly IReadOnlyList<string> VictoryMoveTypes = [MoveType.EndMatch];

    public static bool IsMatchCompleted(this MatchData? match) => match.TryGetLastScoringMove(out _);

    /// <summary>Finds the <see cref="MoveType.EndMatch"/> move, with which the engine ends every match.</summary>
    public static bool TryGetLastScoringMove(this MatchData? match, [NotNullWhen(true)] out ProcessedMove? move)
    {
        move = match.TryGetLastTurn(out var turn) ? turn.Moves.FindLast(static candidate => VictoryMoveTypes.Contains(candidate.MoveType)) : null;
        return move != null;
    }

    public static bool IsWinner(this MatchData? match, string? playerId)
    {
        if (!match.TryGetLastScoringMove(out var endMove)) return false;
        if (endMove.MovePlayed.MoveData is EndMatchMoveData end) return end.WinningPlayerId == playerId;
        Log.Error("Could not find a finishing move");
        return false;
    }
}
