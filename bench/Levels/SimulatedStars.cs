using Levels.Simulation;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

/// <summary>Calculates the player's star points for a simulated match. The result must equal what the game awards for the same match.</summary>
static class SimulatedStars
{
    public static int GetStarPoints(ScoringPoints points, EndMatchMoveData match, IReadOnlyList<RoundCourse> rounds)
    {
        var total = rounds[0].CollectedStones * points.StoneCollectedPoints
            + match.EndRoundMoves.Sum(static round => round.PlayerExtraMoveCount) * points.ExtraTurnPoints
            + match.EndRoundMoves.Sum(static round => round.PlayerCaptureMoveCount) * points.CapturePoints;
        var wonRound = match.EndRoundMoves.FirstOrDefault(static round => round.PlayerScore > round.OpponentScore);
        if (wonRound == null) return total;
        var lead = wonRound.PlayerScore - wonRound.OpponentScore;
        var surplus = Math.Max(0, wonRound.PlayerScore - match.EndRoundMoves[^1].TargetScore);
        return total + points.VictoryPoints + lead * points.FinalDiffPoints + surplus * points.ScoreAboveTargetPoints;
    }
}
