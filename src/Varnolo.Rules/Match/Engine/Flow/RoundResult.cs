/*
 * Summarises a round from the match data before the closing move is recorded: scores come from the
 * caller or from the stones in both stores, extra moves and captures from the last round, and the
 * way it ended from the last turn.
 */
namespace Varnolo.Match.Engine;

/// <summary>Creates the summary of a round that is stored in its last move.</summary>
internal static class RoundResult
{
    public static EndRoundMoveData Of(MatchData match, BoardStateData board) =>
        Of(match, board.Slots[BoardStateData.PlayerStore].StoneCount, board.Slots[BoardStateData.OpponentStore].StoneCount);

    public static EndRoundMoveData Of(MatchData match, int playerScore, int opponentScore)
    {
        var playerId = match.MatchParameters.PlayerId;
        var opponentId = match.MatchParameters.OpponentId;
        match.TryGetLastRound(out var round);
        match.TryGetLastTurn(out var turn);
        var hasEmptySide = turn?.TurnContainsMove(MoveType.EmptyBoardSide, out _) == true;
        // Takes precedence over an empty side: if the last turn contains both moves, HasEmptySide
        // is false, so the flag marks only rounds that ended without a ScoreVictory move.
        var hasReachedTarget = turn?.TurnContainsMove(MoveType.ScoreVictory, out _) == true;
        return new()
        {
            PlayerScore = playerScore,
            OpponentScore = opponentScore,
            TargetScore = match.CurrentRoundParameters.TargetScore,
            PlayerExtraMoveCount = round?.GetRoundExtraMovesForPlayer(playerId) ?? 0,
            PlayerCaptureMoveCount = round?.GetRoundCaptureMovesForPlayer(playerId) ?? 0,
            OpponentExtraMoveCount = round?.GetRoundExtraMovesForPlayer(opponentId) ?? 0,
            OpponentCaptureMoveCount = round?.GetRoundCaptureMovesForPlayer(opponentId) ?? 0,
            HasEmptySide = hasEmptySide && !hasReachedTarget,
        };
    }
}
