using System.Globalization;

namespace Bench;

/// <summary>
/// Runs random stories of players with up to three machines and one cloud: connections break, clocks are wrong, and games end at any
/// moment. At each start, players must continue with all they have, and be asked only if they would lose something of either save.
/// </summary>
static class SaveStories
{
    private const int Usual = 1000;

    private const string Starts = "starts";

    private static readonly int[]
        Zones = [0, 0, 20, -20, 3600, -3600, 7200, -7200, -80_000, 80_000],
        WrongClocks = [0, 0, 30, -3600, 3600, 7 * 3600, -9 * 3600, 2 * 86400, -2 * 86400, 40 * 86400];

    private static readonly SaveStoryMode[] Modes =
    [
        new("single", 1) { SetsClocks = true, HasCrashes = true },
        new("proper", 2) { TakesTurns = true, IsAlwaysOnline = true, Clocks = Zones },
        new("turns", 2) { TakesTurns = true },
        new("newcomers", 3) { TakesTurns = true, BeginsOffline = true },
        new("clocks", 2) { Clocks = WrongClocks },
        new("three", 3) { HasCrashes = true },
        new("wild", 2) { Clocks = WrongClocks, HasCrashes = true },
        new("backup", 2) { TakesTurns = true, HasBackups = true },
    ];

    public static int Run(string? mode, int first = 0, int last = Usual - 1)
    {
        var isWhole = true;
        foreach (var each in mode == null ? Modes : [Find(mode)]) isWhole &= Try(each.Name, first, last);
        return isWhole ? 0 : 1;
    }

    /// <summary>Runs some of the stories in this process, one after the other, because a process has only one stage at a time.</summary>
    public static void Tell(string mode, int first, int last)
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
        Console.WriteLine($"{Starts} {starts}");
    }

    private static SaveStoryMode Find(string name) => Modes.Single(mode => mode.Name == name);

    private static bool Try(string mode, int first, int last)
    {
        var (starts, findings) = (0, 0);
        var part = Math.Max(1, (last - first + 1) / Environment.ProcessorCount);
        Parallel.ForEach(Enumerable.Range(first, last - first + 1).Chunk(part), new() { MaxDegreeOfParallelism = Environment.ProcessorCount }, seeds =>
        {
            using var teller = GameProcess.Start("story-teller", mode, $"{seeds[0]}", $"{seeds[^1]}");
            while (teller.StandardOutput.ReadLine() is { } line)
            {
                if (line.StartsWith(Starts, StringComparison.Ordinal))
                {
                    Interlocked.Add(ref starts, int.Parse(line[Starts.Length..], CultureInfo.InvariantCulture));
                    continue;
                }
                var isFinding = !line.StartsWith(' ');
                if (isFinding) Interlocked.Increment(ref findings);
                // If only one story was requested, print all of it.
                if (isFinding || first == last) Console.WriteLine(line);
            }
            teller.WaitForExit();
            if (teller.ExitCode == 0) return;
            Interlocked.Increment(ref findings);
            Console.WriteLine($"{mode} {seeds[0]} to {seeds[^1]}: ended with exit code {teller.ExitCode}");
        });
        Console.WriteLine($"{mode}: {last - first + 1} stories with {starts} starts, {findings} findings");
        return findings == 0;
    }
}
