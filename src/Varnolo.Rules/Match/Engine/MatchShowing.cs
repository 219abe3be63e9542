namespace Varnolo.Match.Engine;

/// <summary>How the current match should be shown.</summary>
public static class MatchShowing
{
    /// <summary>Whether captures are highlighted as they happen. Marking possible captures is a separate setting, which is off in duels.</summary>
    public static bool AreCapturesShown(this IVarnoloCoreService coreService) =>
        coreService.TryGetMatchModifier<CaptureModifier>(MatchModifierType.CaptureMode, out _);

    /// <summary>
    /// Whether to show the round's winner at this move: the target was reached, or one side has run out of stones and the final scores are known.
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

    /// <summary>Whether the round that was just won is the last one of the match.</summary>
    public static bool IsOverWithRound(this MatchData match, bool hasPlayerWon)
    {
        // The engine may be ahead of what is shown and have recorded the round's end already. Otherwise add it. Only the winner matters, not the exact score.
        var results = MatchScore.GetResults(match);
        var isRoundRecorded = results.Count >= match.PlayedRounds.Count;
        if (!isRoundRecorded) results.Add(hasPlayerWon ? new EndRoundMoveData { PlayerScore = 1 } : new EndRoundMoveData { OpponentScore = 1 });
        return results.Count >= match.MatchParameters.RoundParameters.Length || MatchScore.HasPlayerWonMajority(match.MatchParameters, results);
    }

    /// <summary>Whether the match can only end with this player's victory, even if its last stones are still moving.</summary>
    public static bool IsWonBy(this MatchData? match, string? playerId)
    {
        if (match == null || !match.TryGetLastTurn(out var turn)) return false;
        var hasWonRound = turn.IsRoundDecided(winner => winner == playerId);
        return hasWonRound && match.IsOverWithRound(hasPlayerWon: playerId == match.MatchParameters.PlayerId);
    }

    /// <summary>How fast stones move in this match, or the default speeds if the match doesn't set any.</summary>
    public static StoneSpeedConfig GetStoneSpeed(this IVarnoloCoreService? coreService)
    {
        StoneSpeedMatchModifier? speed = null;
        coreService?.TryGetMatchModifier(MatchModifierType.StoneSpeed, out speed);
        return speed?.Config ?? StoneSpeedConfig.Standard;
    }
}
