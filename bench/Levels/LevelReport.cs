using Varnolo.Match.Ai.Simulation;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

readonly record struct MatchOutcome(EndMatchMoveData Result, RoundCourse[] Rounds)
{
    // Measured on the board at the speed that levels set: what a move takes by itself, for each stone, and for a capture.
    private const double MoveSeconds = .75, StoneSeconds = .27, CaptureSeconds = 1.2, PlayerThought = 2, OpponentThought = .5;

    public bool IsWon => Result.WinningPlayerId == "player";

    public double Seconds => Rounds.Sum(static round =>
        round.PlayerMoves * (PlayerThought + MoveSeconds) + round.OpponentMoves * (OpponentThought + MoveSeconds) + round.SownStones * StoneSeconds) + Captures * CaptureSeconds;

    public int Captures => Result.EndRoundMoves.Sum(static round => round.PlayerCaptureMoveCount + round.OpponentCaptureMoveCount);
    public int ExtraMoves => Result.EndRoundMoves.Sum(static round => round.PlayerExtraMoveCount + round.OpponentExtraMoveCount);

    public int GetStarPoints(ScoringPoints points) => SimulatedStars.GetStarPoints(points, Result, Rounds);
}

/// <summary>What many matches of one level have in common.</summary>
sealed record LevelReport(MatchOutcome[] Matches)
{
    /// <summary>In percent, as all shares here.</summary>
    public double Wins => Share(static match => match.IsWon);

    public double MedianSeconds => Matches.Select(static match => match.Seconds).Order().ElementAt(Matches.Length / 2);

    public double Captures => Matches.Average(static match => match.Captures);
    public double ExtraMoves => Matches.Average(static match => match.ExtraMoves);
    public double DryRounds => 100 * Matches.SelectMany(static match => match.Result.EndRoundMoves).Average(static round => round.HasEmptySide ? 1 : 0);

    private double Share(Func<MatchOutcome, bool> condition) => 100.0 * Matches.Count(condition) / Matches.Length;
}
