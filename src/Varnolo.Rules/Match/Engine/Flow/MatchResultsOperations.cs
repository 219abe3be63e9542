/*
 * Reads how a match ended from the moves of its last turn, so the outcome comes from the match
 * history itself.
 */
using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Engine;

/// <summary>How a match ended.</summary>
public static class MatchResultsOperations
{
    public static bool IsMatchCompleted(this MatchData? match) => match.TryGetEnd(out _);

    /// <summary>Finds the <see cref="MoveType.EndMatch"/> move, with which the engine ends every match.</summary>
    public static bool TryGetEnd(this MatchData? match, [NotNullWhen(true)] out ProcessedMove? move)
    {
        // Searching the last turn is enough: an abort and the end that follows it are both added
        // to the turn that was open.
        move = match.TryGetLastTurn(out var turn) ? turn.Moves.FindLast(static candidate => candidate.MoveType == MoveType.EndMatch) : null;
        return move != null;
    }

    public static bool IsWinner(this MatchData? match, string? playerId)
    {
        if (!match.TryGetEnd(out var endMove)) return false;
        if (endMove.MovePlayed.MoveData is EndMatchMoveData end) return end.WinningPlayerId == playerId;
        Log.Error("Could not find a finishing move");
        return false;
    }
}
