using System.Diagnostics;
using Levels.Journey;
using Varnolo.Match.Ai.Profiles;

namespace Bench.Levels;

/// <summary>
/// Finds the opponent's strength, the lead and the board with which each level is won as often as intended. Everything else is taken from the level tables, so
/// they must be up to date.
/// </summary>
static class LevelTuning
{
    private const int RoughMatches = 60, FineMatches = 400, DefaultStarts = 60, MaxCorrections = 2, MaxSurplus = 2, LevelsAtOnce = 100;

    /// <summary>
    /// The limits for the player's lead. An opponent who is ahead before the player's first move seems to cheat, so only bosses may be, and
    /// only slightly. Players who start close to the target feel that the game lets them win.
    /// </summary>
    private const int MinLeadAgainstBosses = -2, MaxLead = 8;

    private const float MaxLeadShare = .4f;

    /// <summary>
    /// The cost of a level is the difference between its intended and actual win rate, plus penalties for faults. The search stops as soon as the cost is below
    /// <see cref="GoodEnough"/>. This limit rises slightly with each board tried.
    /// </summary>
    private const double GoodEnough = 2, GoodEnoughToStay = 3, GoodEnoughIncrease = .4, MinReportedCost = 8;

    /// <summary>
    /// The minimum win rates, in percent, of players who only look one move ahead. In ordinary levels, their rate must also be at most
    /// <see cref="MaxBeginnerGap"/> below the intended one.
    /// </summary>
    private const double MinBeginnerWins = 57, MinBeginnerWinsAgainstBosses = 36, MaxBeginnerGap = 16;

    /// <summary>The opponent skills to try, in this order. Low ones come last, because an opponent that picks its worst moves looks foolish.</summary>
    private static readonly int[] Skills = [80, 60, 100, 40];

    private static readonly int[] OtherStarts = [100, 20];

    public static void Run((int First, int Last)[] ranges)
    {
        using var world = new LevelWorld();
        var strengths = Strengths.Read();
        var watch = Stopwatch.StartNew();
        Level[] levels = [.. Itinerary.All.Where(level => level.Number > Level.LastFirstStep
            && Array.Exists(ranges, range => level.Number >= range.First && level.Number <= range.Last))];

        if (levels.Length == 0) Console.WriteLine("Nothing to tune: name the levels that you have changed (lessons have opponents chosen by hand)");

        // Bosses also use boards of earlier levels, so tune those first.
        foreach (var group in levels.OrderBy(static level => level.IsBoss).Chunk(LevelsAtOnce))
        {
            LevelTrial[] trials = [.. group.Select(level => world.Prepare(level))];
            var findings = new Finding[trials.Length];
            Parallel.For(0, trials.Length, LevelWorld.Threads, i => findings[i] = Tune(trials[i], strengths));
            for (var i = 0; i < trials.Length; i++)
            {
                var level = trials[i].Level;
                strengths[level.Number] = findings[i].Strength;
                if (findings[i].Cost <= MinReportedCost) continue;
                var playerResults = findings[i].Results;
                var faults = string.Join(", ", LevelRules.GetFaults(level, playerResults.Typical, playerResults.Good).Select(static fault => fault.Fault));
                Console.WriteLine(
                    $"{level.Number}: intended wins {level.Wins} %, actual wins {playerResults}. "
                    + $"{faults} ({level.Chapter.Id}, {level.Style}, {findings[i].Strength})");
            }
            Strengths.Write(strengths);
            var averageCost = findings.Average(static level => level.Cost);
            Console.WriteLine($"Tuned {trials.Length} levels, average cost {averageCost:F1}, {watch.Elapsed.TotalSeconds:F0} s");
        }
    }

    private sealed record Finding(Strength Strength, double Cost, PlayerResults Results);

    /// <summary>The results of the model players.</summary>
    /// <param name="Wins">The average wins of the players in <see cref="ModelPlayer.TuningPlayers"/>, in percent.</param>
    /// <param name="Beginner">How often a newcomer wins, in percent.</param>
    /// <param name="Typical">The report for the first player in <see cref="ModelPlayer.TuningPlayers"/>.</param>
    /// <param name="Good">The report for a good player.</param>
    private sealed record PlayerResults(double Wins, double Beginner, LevelReport Typical, LevelReport Good)
    {
        public override string ToString() => $"{Wins:F0} % (beginners {Beginner:F0} %)";
    }

    private static Finding Tune(LevelTrial trial, IReadOnlyDictionary<int, Strength> strengths)
    {
        var level = trial.Level;
        var minLead = level.IsBoss ? MinLeadAgainstBosses : level.Chapter.MinLead;
        var minBeginnerWins = level.IsBoss ? MinBeginnerWinsAgainstBosses : Math.Max(MinBeginnerWins, level.Wins - MaxBeginnerGap);

        // Keep the current board if it plays well.
        var best = strengths.TryGetValue(level.Number, out var current) ? Evaluate(current) : new(default, double.MaxValue, null!);
        if (best.Cost <= GoodEnoughToStay) return best;
        var goodEnough = GoodEnough;

        // Change who begins only as a last resort.
        int[] starts = level.Starts is { } fixedStarts ? [(int)(100 * fixedStarts)] : [DefaultStarts, .. OtherStarts];
        var borrowedChoices = level.IsBoss ? Itinerary.BorrowedBoards.Length : 1;
        foreach (var playerStarts in starts)
            for (var board = 0; board < Math.Max(1, level.Boards.Count) && best.Cost > goodEnough; board++)
            {
                for (var borrowed = 0; borrowed < borrowedChoices && best.Cost > goodEnough; borrowed++) Try(board, borrowed, playerStarts);
                goodEnough += GoodEnoughIncrease;
            }
        return best;

        void Try(int board, int borrowed, int playerStarts)
        {
            var maxLead = Enumerable.Range(0, MaxLead + 1).Last(lead => lead == 0 || IsLeadAcceptable(level.Tune(new(1, 0, 100, playerStarts, lead, board))));
            (Strength Strength, double Miss) nearest = (default, double.MaxValue);
            foreach (var (depth, skill) in GetOpponents(level))
            {
                var found = FindLead(new(depth, skill, 100, playerStarts, 0, board, borrowed), maxLead);
                if (found.Miss < nearest.Miss) nearest = found;
                if (found.Miss < 2 * GoodEnough) break;
            }
            if (nearest.Miss > best.Cost) return;

            var strength = nearest.Strength;
            for (var corrections = 0; corrections <= MaxCorrections; corrections++)
            {
                var found = Evaluate(strength);
                if (found.Cost < best.Cost) best = found;
                var surplus = found.Results.Wins - level.Wins;
                if (Math.Abs(surplus) < MaxSurplus) return;
                strength = strength with { Lead = Math.Clamp(strength.Lead - Math.Sign(surplus), minLead, maxLead) };
            }
        }

        Finding Evaluate(Strength strength)
        {
            var playerResults = PlayWithModels(CreateTrial(strength), level.IsBoss ? 2 * FineMatches : FineMatches);
            var cost = Math.Abs(playerResults.Wins - level.Wins) + LevelRules.GetMiss(level, playerResults.Wins) * 3
                + LevelRules.GetPrice(level, playerResults.Typical, playerResults.Good)
                + Math.Max(0, minBeginnerWins - playerResults.Beginner);
            return new(strength, cost, playerResults);
        }

        LevelTrial CreateTrial(Strength strength) => trial.With(Itinerary.Tune(level, strength, strengths), strength);

        // A binary search: the more stones the player is ahead, the more often they win.
        (Strength Strength, double Miss) FindLead(Strength strength, int maxLead)
        {
            var min = minLead;
            var max = maxLead;
            var nearest = strength;
            var miss = double.MaxValue;
            while (min <= max)
            {
                var tried = strength with { Lead = (int)Math.Floor((min + max) / 2f) };
                var surplus = PlayWithModels(CreateTrial(tried), RoughMatches).Wins - level.Wins;
                if (Math.Abs(surplus) < miss)
                {
                    nearest = tried;
                    miss = Math.Abs(surplus);
                }
                if (surplus > 0) max = tried.Lead - 1;
                else min = tried.Lead + 1;
            }
            return (nearest, miss);
        }
    }

    private static bool IsLeadAcceptable(Level tuned) =>
        tuned.Stores.Own - tuned.Stores.Theirs is var lead && lead <= MaxLead && lead <= MaxLeadShare * tuned.Target;

    private static PlayerResults PlayWithModels(LevelTrial trial, int matches)
    {
        var reports = Array.ConvertAll(ModelPlayer.TuningPlayers, player => trial.Play(player, matches));
        var newcomer = trial.Play(ModelPlayer.Newcomer, matches);
        return new(reports.Average(static report => report.Wins), newcomer.Wins, reports[0], trial.Play(ModelPlayer.Good, matches / 2));
    }

    /// <summary>Returns the search depths and skills to try. The depth at which a style is easiest to recognise comes first.</summary>
    private static IEnumerable<(int Depth, int Skill)> GetOpponents(Level level)
    {
        int[] depths = level switch
        {
            { Chapter.Depth: { } depth } => [depth],
            { IsBoss: true } => [3, 2, 1],
            { Style: BotProfileNames.LegacyBot } => [.. new[] { 1, 2, 3 }.OrderBy(depth => (depth + level.Number) % 3)],
            { Style: "carefulBot" } => [2, 3],
            _ => [1, 2, 3],
        };
        return from depth in depths from skill in Skills select (depth, skill);
    }
}
