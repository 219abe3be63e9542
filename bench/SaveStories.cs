using System.Globalization;

namespace Bench;

/// <summary>
/// Simulates players with up to three machines and one cloud: connections break, clocks are wrong, and the game may close or crash at any moment. At each
/// start, players must continue with everything they have. The game may only ask them to choose a save if they would lose something either way.
/// </summary>
static class SaveStories
{
    private const int DefaultStories = 1000;

    private const string StartsPrefix = "starts";

    private static readonly int[]
        SmallClockErrors = [0, 0, 20, -20, 3600, -3600, 7200, -7200, -80_000, 80_000],
        ClockErrors = [0, 0, 30, -3600, 3600, 7 * 3600, -9 * 3600, 2 * 86400, -2 * 86400, 40 * 86400];

    private static readonly SaveStoryMode[] Modes =
    [
        new("single", 1) { SetsClocks = true, HasCrashes = true },
        new("proper", 2) { TakesTurns = true, IsAlwaysOnline = true, Clocks = SmallClockErrors },
        new("turns", 2) { TakesTurns = true },
        new("newcomers", 3) { TakesTurns = true, BeginsOffline = true },
        new("pennies", 3) { TakesTurns = true, BeginsOffline = true, MaxCoins = 30 },
        new("clocks", 2) { Clocks = ClockErrors },
        new("three", 3) { HasCrashes = true },
        new("wild", 2) { Clocks = ClockErrors, HasCrashes = true },
        new("backup", 2) { TakesTurns = true, HasBackups = true },
    ];

    public static int Run(string? mode, int first = 0, int last = DefaultStories - 1)
    {
        var hasPassed = true;
        foreach (var storyMode in mode == null ? Modes : [Find(mode)]) hasPassed &= RunMode(storyMode.Name, first, last);
        return hasPassed ? 0 : 1;
    }

    /// <summary>Runs some of the stories in this process, one at a time, because a process can only have one stage.</summary>
    public static void RunInProcess(string mode, int first, int last)
    {
        var starts = 0;
        for (var seed = first; seed <= last; seed++)
        {
            using var story = new SaveStory(Find(mode), seed);
            story.Run();
            starts += story.Starts;
            foreach (var line in story.Lines) Console.WriteLine($"  {line}");
            foreach (var finding in story.Findings) Console.WriteLine($"{mode} {seed}: {finding}");
        }
        Console.WriteLine($"{StartsPrefix} {starts}");
    }

    private static SaveStoryMode Find(string name) => Modes.Single(mode => mode.Name == name);

    private static bool RunMode(string mode, int first, int last)
    {
        var starts = 0;
        var findings = 0;
        var storiesPerProcess = Math.Max(1, (last - first + 1) / Environment.ProcessorCount);
        var parts = Enumerable.Range(first, last - first + 1).Chunk(storiesPerProcess);
        Parallel.ForEach(parts, new() { MaxDegreeOfParallelism = Environment.ProcessorCount }, seeds =>
        {
            using var process = GameProcess.Start("story-teller", mode, $"{seeds[0]}", $"{seeds[^1]}");
            while (process.StandardOutput.ReadLine() is { } line)
            {
                if (line.StartsWith(StartsPrefix, StringComparison.Ordinal))
                {
                    Interlocked.Add(ref starts, int.Parse(line[StartsPrefix.Length..], CultureInfo.InvariantCulture));
                    continue;
                }
                var isFinding = !line.StartsWith(' ');
                if (isFinding) Interlocked.Increment(ref findings);
                // If only one story was requested, print all of it.
                if (isFinding || first == last) Console.WriteLine(line);
            }
            process.WaitForExit();
            if (process.ExitCode == 0) return;
            Interlocked.Increment(ref findings);
            Console.WriteLine($"{mode} {seeds[0]} to {seeds[^1]}: ended with exit code {process.ExitCode}");
        });
        Console.WriteLine($"{mode}: {last - first + 1} stories with {starts} starts, {findings} findings");
        return findings == 0;
    }
}
