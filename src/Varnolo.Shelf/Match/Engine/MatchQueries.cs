using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Engine;

/// <summary>More queries about a match.</summary>
public static class MatchQueries
{
    /// <summary>The types of moves that finish a match. There is only one.</summary>
    public static readonly IReadOnlyList<string> VictoryMoveTypes = [MoveType.EndMatch];

    /// <summary>Finds the move that ended the match. Despite the name, it doesn't score any points.</summary>
    public static bool TryGetLastScoringMove(this MatchData? match, [NotNullWhen(true)] out ProcessedMove? move) => match.TryGetEnd(out move);

    /// <summary>Whether the last victory, empty side or draw was followed by another move of the same player.</summary>
    public static bool WasLastMoveBeforeEndAnExtraMove(this TurnData? turn)
    {
        if (turn == null) return false;
        var end = turn.Moves.FindLastIndex(static move => move.MoveType is MoveType.ScoreVictory or MoveType.EmptyBoardSide or MoveType.ScoreDraw);
        var next = end + 1;
        if (end < 0 || next == turn.Moves.Count) return false;
        return turn.Moves[next].MoveType is MoveType.ExtraMove or MoveType.ContinueMove;
    }

    /// <summary>Whether the turn's last sow ended in the player's own store. Doesn't check whether the match gives an extra move for that.</summary>
    public static bool ShouldTurnApplyExtraMove(this TurnData? turn, MatchData match) => turn != null && turn.HasSownIntoStore(match);

    /// <summary>Finds the mode of the current match, or of the last one.</summary>
    public static bool TryGetGameMode(this IVarnoloCoreService coreService, [NotNullWhen(true)] out string? gameMode)
    {
        gameMode = coreService.LastGameMatchData?.MatchParameters.GameMode;
        return !string.IsNullOrEmpty(gameMode);
    }

    public static int GetStoneCount(this SlotData slot) => slot.StoneCount;
}
