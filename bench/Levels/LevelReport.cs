using Varnolo.Match.Ai.Simulation;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

readonly record struct MatchOutcome(EndMatchMoveData Result, RoundCourse[] Rounds, bool HasPlayerBegun)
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

    /// <summary>How much who begins decides: the wins of a player who does, less those of one who doesn't. 0 when it is always the same.</summary>
    public double Toss => Matches.Select(static match => match.HasPlayerBegun).Distinct().Count() < 2 ? 0
        : Math.Abs(GetWins(hasBegun: true) - GetWins(hasBegun: false));

    public double MedianSeconds => Matches.Select(static match => match.Seconds).Order().ElementAt(Matches.Length / 2);

    public double Captures => Matches.Average(static match => match.Captures);
    public double ExtraMoves => Matches.Average(static match => match.ExtraMoves);
    public double DryRounds => 100 * Matches.SelectMany(static match => match.Result.EndRoundMoves).Average(static round => round.HasEmptySide ? 1 : 0);

    /// <summary>Rounds that one side decides before the other has found into them.</summary>
    public double Ambushes => 100 * Matches.SelectMany(static match => match.Rounds).Average(static round => Math.Min(round.PlayerMoves, round.OpponentMoves) < 2 ? 1 : 0);

    /// <summary>Of the wins, those that earn so many stars or more.</summary>
    public double GetStarShare(LevelBasedScoringConfig scoring, int stars)
    {
        int[] won = [.. Matches.Where(static match => match.IsWon).Select(match => StarScoringOperations.GetStarLevel(match.GetStarPoints(scoring.ScoringPoints), scoring.StarThresholds))];
        return 100.0 * won.Count(earned => earned >= stars) / Math.Max(1, won.Length);
    }

    private double GetWins(bool hasBegun) => 100 * Matches.Where(match => match.HasPlayerBegun == hasBegun).Average(static match => match.IsWon ? 1 : 0);

    private double Share(Func<MatchOutcome, bool> condition) => 100.0 * Matches.Count(condition) / Matches.Length;
}
