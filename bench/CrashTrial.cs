using System.Diagnostics;
using System.Globalization;
using Stagix;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Lets a game end after any step of a file, again and again in the same folder. At each start it tells whether all is
/// whole, with a number of what it has counted, or what is not.
/// </summary>
static class CrashTrial
{
    /// <summary>In seconds; the machine may have other things to do.</summary>
    public const float LongestStart = 300;

    private const string Whole = "whole";

    /// <summary>How a process ends that was killed.</summary>
    private const int Killed = 128 + 9;

    /// <param name="counted">What the games count.</param>
    /// <param name="player">The argument that makes this program such a game.</param>
    public static int Run(string counted, string player, int machines, int livesOfAFolder, int mostSteps, int lives)
    {
        var since = Stopwatch.GetTimestamp();
        var done = 0;
        var losses = 0;
        var all = 0;
        Parallel.For(0, machines, new() { MaxDegreeOfParallelism = machines }, machine =>
        {
            var random = new Random(machine);
            while (done < lives)
            {
                var folder = Directory.CreateTempSubdirectory(counted).FullName;
                var count = 0;
                var isWhole = true;
                for (var life = 0; life < livesOfAFolder && isWhole && Interlocked.Increment(ref done) <= lives; life++)
                {
                    var found = Live(player, folder, random.Next(1, mostSteps), random.Next());
                    isWhole = found.StartsWith(Whole, StringComparison.Ordinal);
                    if (done % 100 == 0) Console.WriteLine($"{done} crashes, {losses} losses");
                    if (isWhole) count = int.Parse(found[Whole.Length..], CultureInfo.InvariantCulture);
                    else Console.WriteLine($"Machine {machine}, life {life}: {found} in {folder}");
                }
                Interlocked.Add(ref all, count);
                if (isWhole) Directory.Delete(folder, recursive: true);
                else Interlocked.Increment(ref losses);
            }
        });
        Console.WriteLine($"{lives} crashes among {all} {counted} in {Stopwatch.GetElapsedTime(since).TotalSeconds:F0} s, {losses} losses");
        return losses == 0 ? 0 : 1;
    }

    /// <summary>The game up to where its services stand.</summary>
    public static HeadlessHost Start(string folder, LastingDisk disk)
    {
        Disk.Local = disk;
        var host = new HeadlessHost(dataFolder: folder);
        StartServices(host, LongestStart);
        return host;
    }

    /// <param name="problem">What is not as it must be, or null.</param>
    public static void Tell(string? problem, int count)
    {
        Console.WriteLine(problem ?? $"{Whole} {count}");
        Console.Out.Flush();
    }

    /// <summary>One run of the game in a process of its own, from start to crash. Only its last step of a file may end it.</summary>
    private static string Live(string player, string folder, int steps, int seed)
    {
        using var game = GameProcess.Start(player, folder, steps.ToString(CultureInfo.InvariantCulture), seed.ToString(CultureInfo.InvariantCulture));
        var found = game.StandardOutput.ReadLine();
        game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        return found == null ? "did not start" : game.ExitCode == Killed ? found : $"failed with {game.ExitCode}";
    }
}
