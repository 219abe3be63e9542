namespace Varnolo.Match.Engine;

/// <summary>The summary of a round, as contained in its last move.</summary>
internal static class RoundResult
{
    public static EndRoundMoveData Of(MatchData match, BoardStateData board) =>
        Of(match, board.Slots[BoardStateData.PlayerStore].StoneCount, board.Slots[BoardStateData.OpponentStore].StoneCount);

    public static EndRoundMoveData Of(MatchData match, int playerScore, int opponentScore)
    {
        var player = match.MatchParameters.PlayerId;
        var opponent = match.MatchParameters.OpponentId;
        match.TryGetLastRound(out var round);
        return new()
        {
            PlayerScore = playerScore,
            OpponentScore = opponentScore,
            TargetScore = match.CurrentRoundParameters.TargetScore,
            PlayerExtraMoveCount = round?.GetRoundExtraMovesForPlayer(player) ?? 0,
            PlayerCaptureMoveCount = round?.GetRoundCaptureMovesForPlayer(player) ?? 0,
            OpponentExtraMoveCount = round?.GetRoundExtraMovesForPlayer(opponent) ?? 0,
            OpponentCaptureMoveCount = round?.GetRoundCaptureMovesForPlayer(opponent) ?? 0,
            HasEmptySide = match.TryGetLastTurn(out var turn)
                && turn.TurnContainsMove(MoveType.EmptyBoardSide, out _)
                && !turn.TurnContainsMove(MoveType.ScoreVictory, out _),
        };
    }
}
