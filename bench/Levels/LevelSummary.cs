/*
 * Turns measured rows into a console report. Print splits off ordinary levels and bosses, then
 * passes rows to one method per topic; the first levels count only where all rows are used.
 * Yes-or-no rules go through PrintRule, which receives the test and a text for each exception.
 * Averaging an empty array throws, so groups that may be empty are checked first. The rows must be
 * in ascending order of level number, because PrintVariety and PrintDays carry state from one
 * level to the next.
 */
using Levels.Journey;

namespace Bench.Levels;

/// <summary>Prints how many levels follow each rule, and which ones break it.</summary>
static class LevelSummary
{
    private const int MinDistance = 100, MinBeginnerWins = 40, MinThreeStarShare = 20, MaxLead = 2;

    /// <summary>How much lower a win rate must be to count as a decrease, in percentage points. Smaller differences are noise.</summary>
    private const double Noise = 6;

    /// <summary>The playing time per day and the pause between two matches, in seconds.</summary>
    private const double SecondsADay = 20 * 60, SecondsBetweenMatches = 12;

    private static readonly int[] Milestones = [100, 200, 350, 600, 1000];

    public static void Print(LevelRow[] rows)
    {
        LevelRow[] ordinary = [.. rows.Where(static row => row.Level is { Number: > Level.LastFirstStep, IsBoss: false })];
        LevelRow[] bosses = [.. rows.Where(static row => row.Level is { Number: > Level.LastFirstStep, IsBoss: true })];
        foreach (var row in rows) PrintFaults(row);
        if (ordinary.Length > 0) PrintOrdinaryLevels(ordinary, rows);
        if (bosses.Length > 0)
        {
            PrintHelp("bosses", bosses);
            // The range in this text is only a label. IsInside takes the limits from
            // LevelRules.GetWins, so a change there must be repeated here.
            PrintRule("a usual player beats 45 to 60 % of the bosses", bosses, IsInside, static row => $"{row.Usual.Wins:F0}");
        }
        PrintRule(
            $"the opponent starts at most {MaxLead} stones ahead", rows, static row => row.Level.Stores.Theirs - row.Level.Stores.Own <= MaxLead,
            static row => $"{row.Level.Stores.Own} : {row.Level.Stores.Theirs}");
        // Only neighbouring rates are compared, and a drop must exceed Noise: 60, 55, 50 passes,
        // while 60, 53 fails.
        PrintRule("no player wins less often after a loss", rows, static row => !WinsLessAfterLosses(row), DescribeWinsAfterLosses);
        PrintRule(
            $"every player earns three stars in at least {MinThreeStarShare} % of their wins", rows, static row => row.ThreeStars.Min() >= MinThreeStarShare,
            static row => string.Join(' ', row.ThreeStars.Select(static share => $"{share:F0}")));
        PrintBoosts([.. rows.Where(static row => row.Level.Boosts != "")]);
        PrintClock([.. rows.Where(static row => row.Usual.LostTurns != null)]);
        PrintVariety(rows);
        PrintDays(rows);
    }

    private static void PrintFaults(LevelRow row)
    {
        var (least, most) = LevelRules.GetWins(row.Level);
        if (!IsInside(row)) Console.WriteLine($"{row.Level.Number}: a usual player wins {row.Usual.Wins:F0} %, outside the range {least} to {most} %");
        // The first levels are checked for their win range only, not for the faults below.
        if (row.Level.Number <= Level.LastFirstStep) return;
        foreach (var (fault, _) in LevelRules.GetFaults(row.Level, row.Usual, row.Good)) Console.WriteLine($"{row.Level.Number}: {fault}");
    }

    private static void PrintOrdinaryLevels(LevelRow[] ordinary, LevelRow[] allRows)
    {
        Console.WriteLine("\nchapter         levels  inside 55 to 85 %  wins  close ends  far ends  seconds  first move");
        // Handmade levels form one group, whatever their chapter. The groups are printed in the
        // order in which they first occur in the rows.
        foreach (var chapter in ordinary.GroupBy(static row => row.Level.Number <= Itinerary.Handmade.Length ? "handmade" : row.Level.Chapter.Id))
            PrintChapter(chapter.Key, [.. chapter]);
        // Here each level has the same weight, so a long chapter influences this line more than a
        // short one.
        PrintChapter("all", ordinary);

        // Shows whether levels meant to be harder really are, not whether the rates match: if each
        // actual rate were 10 points below the intended one, the result would still be 1.
        var correlation = Correlate(ordinary.Select(static row => ((double)row.Level.Wins, row.Usual.Wins)));
        // This share covers all rows, including bosses and the first levels, while the average
        // printed before it covers ordinary levels only.
        var usualThreeStars = Share(allRows, static row => row.Stars[0] is >= 35 and <= 65);
        Console.WriteLine($"\nThe correlation between intended and actual wins is {correlation:F2}");
        Console.WriteLine(
            $"{ordinary.Average(static row => row.Stars[0]):F0} % of the wins earn three stars; "
            + $"between 35 and 65 % do in {usualThreeStars:F0} % of the levels");
        Console.WriteLine($"A player who only taps rings wins {ordinary.Average(static row => row.Guided):F0} %");
        PrintHelp("ordinary levels", ordinary);
        PrintRule("a usual player wins 55 to 85 % of the ordinary levels", ordinary, IsInside, static row => $"{row.Usual.Wins:F0}");
        PrintRule(
            $"a beginner wins {MinBeginnerWins} % or more", ordinary, static row => row.Beginner.Wins >= MinBeginnerWins,
            static row => $"{row.Beginner.Wins:F0}");
    }

    private static void PrintChapter(string name, LevelRow[] rows)
    {
        Console.WriteLine(
            $"{name,-14}{rows.Length,8}{Share(rows, IsInside),19:F0}{Average(static usual => usual.Wins),6:F0}{Average(static usual => usual.CloseEnds),12:F0}"
            + $"{Average(static usual => usual.FarEnds),10:F0}{Average(static usual => usual.Seconds),9:F0}"
            + $"{Average(static usual => usual.FirstMoveAdvantage),12:F0}");

        double Average(Func<LevelReport, double> getValue) => rows.Average(row => getValue(row.Usual));
    }

    private static void PrintBoosts(LevelRow[] rowsWithBoosts)
    {
        if (rowsWithBoosts.Length == 0) return;
        // A level gets its own line only if it was measured and has boosts, so a partial run may
        // print none of these.
        foreach (var row in rowsWithBoosts.Where(static row => row.Level.Number is 11 or 21 or 31))
            Console.WriteLine($"Opponents use the boost introduced in level {row.Level.Number} in {row.Usual.MatchesWithBoosts:F0} % of the matches");
        Console.WriteLine($"Opponents with boosts use them in {rowsWithBoosts.Average(static row => row.Usual.MatchesWithBoosts):F0} % of the matches");
    }

    private static void PrintClock(LevelRow[] timedRows)
    {
        if (timedRows.Length == 0) return;
        Console.WriteLine(
            "A player who thinks for three seconds per move loses a turn to the clock in "
            + $"{timedRows.Average(static row => row.Usual.LostTurns):F0} % of the matches; "
            + "with 15 seconds per turn and no extra time for another move, it would be "
            + $"{timedRows.Average(static row => row.Usual.LostTurnsWithOlderClock):F0} %");
    }

    private static void PrintHelp(string name, LevelRow[] rows)
    {
        Console.WriteLine($"\n{name}, wins in % after 0, {string.Join(", ", LevelRow.Losses)} losses");
        for (var i = 0; i < ModelPlayer.People.Length; i++)
        {
            // Players and AfterLosses share the order of ModelPlayer.People, and the inner arrays
            // follow LevelRow.Losses. The column after 3 losses therefore reads AfterLosses[i][2].
            var afterLosses = LevelRow.Losses.Select((_, lossIndex) => $"{rows.Average(row => row.AfterLosses[i][lossIndex]),5:F0}");
            Console.WriteLine($"{ModelPlayer.People[i].Name,-10}{rows.Average(row => row.Players[i].Wins),5:F0}{string.Concat(afterLosses)}");
        }
    }

    /// <summary>Whether the win rate of any player falls from one number of losses to the next.</summary>
    private static bool WinsLessAfterLosses(LevelRow row) => GetWinsAfterLosses(row).Any(static wins =>
        wins.Zip(wins.Skip(1)).Any(static pair => pair.Second < pair.First - Noise));

    /// <summary>
    /// The rates are rounded only for display, so a listed drop can look too small to count: 60.4
    /// and 54.2 differ by more than Noise but appear as 60 and 54.
    /// </summary>
    private static string DescribeWinsAfterLosses(LevelRow row) =>
        string.Join(", ", GetWinsAfterLosses(row).Select(static wins => string.Join(' ', wins.Select(static share => $"{share:F0}"))));

    /// <summary>Returns each player's win rates without a loss before the match, and after each number of <see cref="LevelRow.Losses"/>.</summary>
    private static IEnumerable<double[]> GetWinsAfterLosses(LevelRow row) => row.AfterLosses.Select((wins, player) => (double[])[row.Players[player].Wins, .. wins]);

    /// <summary>Prints the percentage of levels that follow a rule, and lists the exceptions.</summary>
    private static void PrintRule(string rule, LevelRow[] rows, Func<LevelRow, bool> holds, Func<LevelRow, string> describe)
    {
        LevelRow[] failing = [.. rows.Where(row => !holds(row))];
        var exceptions = failing.Length == 0 ? "" : $"; except in {string.Join(", ", failing.Select(row => $"{row.Level.Number} ({describe(row)})"))}";
        // With 3 exceptions in 40 levels, this prints 92.5 %.
        Console.WriteLine($"\n{100.0 * (rows.Length - failing.Length) / rows.Length:F1} %: {rule}{exceptions}");
    }

    private static void PrintVariety(LevelRow[] rows)
    {
        var lastUses = new Dictionary<string, int>();
        var repeats = 0;
        foreach (var level in rows.Select(static row => row.Level).Where(static level => level.Number > Level.LastFirstStep))
        {
            var key = Level.GetKey(level.Board, level.Theirs);
            // The distance is measured from the latest use, since the entry is replaced even after
            // a repeat. A board used in levels 20, 90 and 180 counts as two repeats, with
            // distances of 70 and 90. A distance of exactly 100 still counts.
            if (lastUses.TryGetValue(key, out var previous) && level.Number - previous <= MinDistance) repeats++;
            lastUses[key] = level.Number;
        }
        // Stores, starting chances and opponent settings are not part of this key, so levels that
        // differ only in those count as one.
        var different = rows.Select(static row => row.Level)
            .DistinctBy(static level => (Level.GetKey(level.Board, level.Theirs), level.Target, level.TurnSeconds, level.Boosts, level.Chapter.LeftOut))
            .Count();
        Console.WriteLine(
            $"{different} of {rows.Length} levels differ in more than strength; "
            + $"{repeats} boards are repeated within {MinDistance} levels, including mirrored ones");
    }

    /// <summary>Prints the days on which a player reaches certain levels, if they repeat each level until they win.</summary>
    private static void PrintDays(LevelRow[] rows)
    {
        // The days add up the time for all earlier levels, so they only make sense if the rows
        // start at level 1. Gaps further on are not detected and would make the days too early.
        if (rows is not [{ Level.Number: 1 }, ..]) return;
        var seconds = 0.0;
        foreach (var row in rows)
        {
            // A player who wins a share p of the matches needs 1/p matches on average. With 108 s
            // per match, the 12 s pause and 50 % wins, a level takes 120 * 100 / 50 = 240 s, so
            // five such levels fill a day. The minimum of 1 % prevents a division by zero and
            // limits a level to 100 matches.
            seconds += (row.Usual.MatchSeconds + SecondsBetweenMatches) * 100 / Math.Max(1, row.Usual.Wins);
            // The time for this level has already been added, so the day printed is the one on
            // which the player wins it.
            if (Milestones.Contains(row.Level.Number))
                Console.WriteLine($"With 20 minutes a day, a player reaches level {row.Level.Number} on day {Math.Ceiling(seconds / SecondsADay):F0}");
        }
    }

    /// <summary>
    /// The exact comparison works because GetMiss returns exactly 0 within the range, limits
    /// included.
    /// </summary>
    private static bool IsInside(LevelRow row) => LevelRules.GetMiss(row.Level, row.Usual.Wins) == 0;

    /// <summary>
    /// Returns a percentage, and throws if the sequence is empty.
    /// </summary>
    private static double Share<T>(IEnumerable<T> all, Func<T, bool> condition) => 100 * all.Average(one => condition(one) ? 1 : 0);

    /// <summary>
    /// Computes Pearson's correlation coefficient, from -1 to 1. If all values on one side are
    /// equal, as with a single level, the divisor is 0 and the result is NaN.
    /// </summary>
    private static double Correlate(IEnumerable<(double X, double Y)> pairs)
    {
        (double X, double Y)[] all = [.. pairs];
        var x = all.Average(static pair => pair.X);
        var y = all.Average(static pair => pair.Y);
        return all.Sum(pair => (pair.X - x) * (pair.Y - y))
            / Math.Sqrt(all.Sum(pair => (pair.X - x) * (pair.X - x)) * all.Sum(pair => (pair.Y - y) * (pair.Y - y)));
    }
}
