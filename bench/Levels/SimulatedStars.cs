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
        return match.EndRoundMoves.FirstOrDefault(static round => round.PlayerScore > round.OpponentScore) is not { } won ? total
            : total + points.VictoryPoints + (won.PlayerScore - won.OpponentScore) * points.FinalDiffPoints
                + Math.Max(0, won.PlayerScore - match.EndRoundMoves[^1].TargetScore) * points.ScoreAboveTargetPoints;
    }
}
