using Levels.Simulation;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Stars;

namespace Bench.Levels;

readonly record struct MatchOutcome(EndMatchMoveData Result, RoundCourse[] Rounds, bool HasPlayerBegun)
{
    // Measured on the board at the speed that levels use: the duration of each move, of each sown stone and of a capture.
    private const double MoveSeconds = .75, StoneSeconds = .27, CaptureSeconds = 1.2, PlayerThinkSeconds = 2, OpponentThinkSeconds = .9, SlowThinkSeconds = 3;

    public bool IsWon => Result.WinningPlayerId == LevelTrial.PlayerId;

    public double Seconds => Rounds.Sum(static round =>
        round.PlayerMoves * (PlayerThinkSeconds + MoveSeconds) + round.OpponentMoves * (OpponentThinkSeconds + MoveSeconds) + round.SownStones * StoneSeconds)
            + Captures * CaptureSeconds;

    public int Captures => Result.EndRoundMoves.Sum(static round => round.PlayerCaptureMoveCount + round.OpponentCaptureMoveCount);

    /// <summary>The number of rounds that the player wins by their second turn.</summary>
    public int QuickWins => Result.EndRoundMoves.Zip(Rounds, static (end, round) =>
        end.PlayerScore > end.OpponentScore && round.PlayerTurns <= 2).Count(static isRush => isRush);

    public IEnumerable<Opening> Openings => Rounds.Select(static (round, i) =>
        new Opening(i, round.HasPlayerBegun, round.FirstBoard is { } board ? CountedBoard.Of(board) : null, round.PlayerTurns < 2));

    public bool HasOpponentBoost => Rounds.Any(static round => round.OpponentBoosts > 0);

    /// <summary>Whether a player who thinks for three seconds about each move runs out of time.</summary>
    public bool LosesTurn(TimedModeModifier clock)
    {
        foreach (var round in Rounds)
        {
            double secondsLeft = clock.InitialTimerDuration;
            for (var i = 0; i < round.PlayerSows.Count; i++)
            {
                if (round.PlayerSows[i] == 0)
                {
                    secondsLeft = clock.InitialTimerDuration;
                    continue;
                }
                if (secondsLeft <= SlowThinkSeconds) return true;
                secondsLeft = Math.Min(
                    clock.InitialTimerDuration,
                    Math.Max(0, secondsLeft - SlowThinkSeconds - MoveSeconds - round.PlayerSows[i] * StoneSeconds) + clock.TimeExtensionSeconds);
            }
        }
        return false;
    }

    public int GetStarPoints(ScoringPoints points) => SimulatedStars.GetStarPoints(points, Result, Rounds);
}

/// <summary>Statistics of many matches of one level. Unless noted otherwise, values are percentages.</summary>
sealed class LevelReport
{
    private const int MaxCloseLead = 3, MinFarLead = 12;

    /// <summary>The earlier rule, for comparison: 15 seconds per turn, and no extra time for another move.</summary>
    private static readonly TimedModeModifier OlderClock = new(15, 0);

    private readonly Lazy<double> _earlyEnds;
    private readonly Lazy<int?> _opponentSows;

    public LevelReport(MatchOutcome[] matches, LevelTrial trial)
    {
        Opening[] openings = [.. matches.SelectMany(static match => match.Openings)];
        _earlyEnds = new(() => FirstTurn.GetEarlyEnds(trial, openings));
        _opponentSows = new(() => FirstTurn.CountOpponentSows(trial));
        Wins = Share(matches, static match => match.IsWon);
        var playerFirst = matches.Where(static match => match.HasPlayerBegun).ToArray();
        var opponentFirst = matches.Where(static match => !match.HasPlayerBegun).ToArray();
        FirstMoveAdvantage = playerFirst.Length == 0 || opponentFirst.Length == 0
            ? 0
            : Math.Abs(Share(playerFirst, static match => match.IsWon) - Share(opponentFirst, static match => match.IsWon));
        Seconds = matches.Select(static match => match.Seconds / match.Rounds.Length).Order().ElementAt(matches.Length / 2);
        MatchSeconds = matches.Average(static match => match.Seconds);
        RoundCourse[] rounds = [.. matches.SelectMany(static match => match.Rounds)];
        int[] leads = [.. matches.SelectMany(static match => match.Result.EndRoundMoves)
            .Select(static round => Math.Abs(round.PlayerScore - round.OpponentScore))];
        ShortRounds = Share(rounds, static round => Math.Min(round.PlayerMoves, round.OpponentMoves) < 2);
        QuickWins = 100.0 * matches.Sum(static match => match.QuickWins) / rounds.Length;
        CloseEnds = Share(leads, static lead => lead <= MaxCloseLead);
        FarEnds = Share(leads, static lead => lead >= MinFarLead);
        MatchesWithBoosts = Share(matches, static match => match.HasOpponentBoost);
        Habits = [.. matches.Select(static match => match.Rounds.Aggregate(default(MoveHabits), static (sum, round) => sum + round.OpponentHabits))];
        StarPoints = [.. matches.Where(static match => match.IsWon).Select(static match => match.GetStarPoints(LevelStars.Points)).OrderDescending()];
        if (trial.Match.FindModifier(MatchModifierType.TimedMode) is TimedModeModifier clock)
        {
            LostTurns = Share(matches, match => match.LosesTurn(clock));
            LostTurnsWithOlderClock = Share(matches, static match => match.LosesTurn(OlderClock));
        }
    }

    public double Wins { get; }

    /// <summary>The difference between the player's win rates when moving first and when moving second, in percentage points. Never negative.</summary>
    public double FirstMoveAdvantage { get; }

    /// <summary>The median length of a round, in seconds.</summary>
    public double Seconds { get; }
    public double MatchSeconds { get; }

    /// <summary>The percentage of rounds that end before both sides have moved twice.</summary>
    public double ShortRounds { get; }

    /// <summary>The percentage of rounds that the player wins by their second turn.</summary>
    public double QuickWins { get; }

    /// <summary>
    /// The percentage of rounds that end before the player's second turn, or that the player could win with a few sows. This is the maximum over all rounds and
    /// both starting players.
    /// </summary>
    public double EarlyEnds => _earlyEnds.Value;

    /// <summary>
    /// The fewest sows with which the opponent can win a round before the player has moved, or null if that's impossible.
    /// </summary>
    public int? OpponentSows => _opponentSows.Value;
    public double CloseEnds { get; }
    public double FarEnds { get; }

    /// <summary>The percentage of matches in which the opponent uses a boost.</summary>
    public double MatchesWithBoosts { get; }

    /// <summary>The percentage of matches in which a slow player loses a turn to the clock, with the current rule and with the earlier one.</summary>
    public double? LostTurns { get; }
    public double? LostTurnsWithOlderClock { get; }

    /// <summary>The opponent's habits in each match.</summary>
    public MoveHabits[] Habits { get; }

    /// <summary>The points of each win, highest first.</summary>
    public int[] StarPoints { get; }

    /// <summary>Returns the percentage of wins that earn at least this many stars.</summary>
    public double GetStarShare(LevelBasedScoringConfig scoring, int stars) =>
        Share(StarPoints, points => StarScoringOperations.GetStarLevel(points, scoring.StarThresholds) >= stars);

    private static double Share<T>(IReadOnlyCollection<T> all, Func<T, bool> condition) => all.Count == 0 ? 0 : 100.0 * all.Count(condition) / all.Count;
}
