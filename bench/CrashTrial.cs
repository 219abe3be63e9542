using System.Diagnostics;
using System.Globalization;
using Stagix;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Starts games that end after a random number of file operations, many times in the same folder. At each start the game reports either
/// that all data is intact, with the number of items it counted, or a problem.
/// </summary>
static class CrashTrial
{
    /// <summary>The timeout for starting the game, in seconds. It is long because the machine may be busy.</summary>
    public const float LongestStart = 300;

    private const string Whole = "whole";

    /// <summary>The exit code of a killed process.</summary>
    private const int Killed = 128 + 9;

    /// <param name="counted">What the games count, for the output.</param>
    /// <param name="player">The argument with which this program runs the game to be killed.</param>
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

    /// <summary>Starts the game and waits until its services are available.</summary>
    public static HeadlessHost Start(string folder, LastingDisk disk)
    {
        Disk.Local = disk;
        var host = new HeadlessHost(dataFolder: folder);
        StartServices(host, LongestStart);
        return host;
    }

    /// <param name="problem">What is wrong, or null.</param>
    public static void Tell(string? problem, int count)
    {
        Console.WriteLine(problem ?? $"{Whole} {count}");
        Console.Out.Flush();
    }

    /// <summary>Runs the game once in its own process. Only the crash after its last file operation may end it.</summary>
    private static string Live(string player, string folder, int steps, int seed)
    {
        using var game = GameProcess.Start(player, folder, steps.ToString(CultureInfo.InvariantCulture), seed.ToString(CultureInfo.InvariantCulture));
        var found = game.StandardOutput.ReadLine();
        game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        return found == null ? "did not start" : game.ExitCode == Killed ? found : $"ended with exit code {game.ExitCode}";
    }
}
