/*
 * Prepares a usual trial for each chosen level, plus one for every entry of LevelRow.Losses, then
 * measures the levels in parallel and prints them as a table with a summary. The steps share one
 * LevelWorld, and the optional picture is painted from the same rows as the table.
 */
using System.Diagnostics;
using Levels.Journey;

namespace Bench.Levels;

/// <summary>Prints how hard the levels are and how they play. After changing a level, compare its row with its neighbours'.</summary>
static class LevelBench
{
    private const int MatchesPerLevel = 400;

    public static void Run(int from = 1, int to = int.MaxValue, string? picture = null)
    {
        using var world = new LevelWorld();
        var watch = Stopwatch.StartNew();
        var strengths = Strengths.Read();
        (LevelTrial Usual, LevelTrial[] AfterLosses)[] trials = [.. Itinerary.Tune(strengths)
            .Where(level => level.Number >= from && level.Number <= to)
            .Select(level => (world.Prepare(level), Array.ConvertAll(LevelRow.Losses, losses => world.Prepare(level, losses))))];
        var rows = new LevelRow[trials.Length];
        // Each iteration writes only its own slot, so no lock is needed and the rows stay in the
        // order of the levels.
        Parallel.For(
            0,
            rows.Length,
            LevelWorld.Threads,
            i => rows[i] = LevelRow.Measure(
                trials[i].Usual, trials[i].AfterLosses, MatchesPerLevel, world.Stars.GetConfigForLevel(trials[i].Usual.Level.Number)));
        Console.WriteLine(LevelRow.Head);
        foreach (var row in rows) Console.WriteLine(row);
        Console.WriteLine();
        LevelSummary.Print(rows);
        // LevelDays simulates its own levels from the first one on, whatever the range, so a run
        // for a few levels skips it.
        if (from == 1 && to == int.MaxValue)
        {
            LevelStyles.Print(world);
            LevelDays.Print(world);
        }
        Console.WriteLine($"{rows.Length} levels, {MatchesPerLevel} matches per level and player, {watch.Elapsed.TotalSeconds:F0} s");
        if (picture != null) LevelCurve.Paint(rows, picture);
    }
}
