namespace Varnolo.Match.Engine;

/// <summary>What the running match says of how it wants to be shown.</summary>
public static class MatchShowing
{
    /// <summary>Whether captures are pointed out while they happen. The marks before a move are another matter: duels have none.</summary>
    public static bool AreCapturesShown(this IVarnoloCoreService coreService) =>
        coreService.TryGetMatchModifier<CaptureModifier>(MatchModifierType.CaptureMode, out _);

    /// <summary>
    /// Whether this move is the moment to show who has won the round: the target was reached, or the sums of a side that
    /// ran empty have been told.
    /// </summary>
    public static bool TellsRoundWinner(this MoveData? data, MatchParameters parameters, out bool hasPlayerWon)
    {
        hasPlayerWon = data switch
        {
            ScoreVictoryMoveData victory => victory.WinningPlayerId == parameters.PlayerId,
            EndRoundMoveData end => end.PlayerScore > end.OpponentScore,
            _ => false,
        };
        return data is ScoreVictoryMoveData or EndRoundMoveData { HasEmptySide: true };
    }

    /// <summary>Whether the match is over with the round that somebody has just won.</summary>
    public static bool IsOverWithRound(this MatchData match, bool hasPlayerWon)
    {
        // The engine may be ahead of what is shown, and have written the round's end already.
        var results = MatchScore.GetResults(match);
        if (results.Count < match.PlayedRounds.Count) results.Add(new() { PlayerScore = hasPlayerWon ? 1 : 0, OpponentScore = hasPlayerWon ? 0 : 1 });
        return results.Count >= match.MatchParameters.RoundParameters.Length || MatchScore.HasPlayerWonMajority(match.MatchParameters, results);
    }

    /// <summary>Whether the match can only end with this player's victory, though its last stones may still roll.</summary>
    public static bool IsWonBy(this MatchData? match, string? playerId) =>
        match.TryGetLastTurn(out var turn)
        && turn.IsRoundDecided(winner => winner == playerId)
        && match!.IsOverWithRound(playerId == match!.MatchParameters.PlayerId);

    /// <summary>The speeds at which stones move in this match; without any of its own, the usual ones.</summary>
    public static StoneSpeedConfig GetStoneSpeed(this IVarnoloCoreService? coreService) =>
        coreService?.TryGetMatchModifier<StoneSpeedMatchModifier>(MatchModifierType.StoneSpeed, out var speed) == true
            ? speed.Config
            : StoneSpeedConfig.Usual;
}
