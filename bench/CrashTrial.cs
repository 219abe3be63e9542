using System.Diagnostics;
using System.Globalization;
using Stagix;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Repeatedly runs a game in the same folder and kills it after a random number of file operations. At each start, the game checks its data and reports either
/// a problem or the number of intact items.
/// </summary>
static class CrashTrial
{
    /// <summary>The timeout for starting the game, in seconds. It is long because the machine may be busy.</summary>
    public const float StartTimeout = 300;

    private const string Intact = "intact";

    /// <summary>The exit code of a killed process: 128 plus the number of the signal, SIGKILL.</summary>
    private const int KilledExitCode = 128 + 9;

    /// <param name="itemName">The name of the counted items for the output, in the plural.</param>
    /// <param name="mode">The program argument that starts the game to be killed.</param>
    public static int Run(string itemName, string mode, int machines, int livesPerFolder, int maxSteps, int lives)
    {
        var since = Stopwatch.GetTimestamp();
        var started = 0;
        var losses = 0;
        var itemCount = 0;
        Parallel.For(0, machines, new() { MaxDegreeOfParallelism = machines }, machine =>
        {
            var random = new Random(machine);
            while (started < lives)
            {
                var folder = Directory.CreateTempSubdirectory(itemName).FullName;
                var count = 0;
                var isIntact = true;
                for (var life = 0; life < livesPerFolder && isIntact && Interlocked.Increment(ref started) <= lives; life++)
                {
                    var report = RunUntilCrash(mode, folder, random.Next(1, maxSteps), random.Next());
                    isIntact = report.StartsWith(Intact, StringComparison.Ordinal);
                    if (started % 100 == 0) Console.WriteLine($"{started} crashes, {losses} losses");
                    if (isIntact) count = int.Parse(report[Intact.Length..], CultureInfo.InvariantCulture);
                    else Console.WriteLine($"Machine {machine}, life {life}: {report} in {folder}");
                }
                Interlocked.Add(ref itemCount, count);
                if (isIntact) Directory.Delete(folder, recursive: true);
                else Interlocked.Increment(ref losses);
            }
        });
        Console.WriteLine($"{lives} crashes during {itemCount} {itemName} in {Stopwatch.GetElapsedTime(since).TotalSeconds:F0} s, {losses} losses");
        return losses == 0 ? 0 : 1;
    }

    /// <summary>Starts the game and waits until its services are available.</summary>
    public static HeadlessHost Start(string folder, CrashingDisk disk)
    {
        Disk.Local = disk;
        var host = new HeadlessHost(dataFolder: folder);
        StartServices(host, StartTimeout);
        return host;
    }

    /// <param name="problem">The problem found, or null if all data is intact.</param>
    public static void Report(string? problem, int count)
    {
        Console.WriteLine(problem ?? $"{Intact} {count}");
        Console.Out.Flush();
    }

    /// <summary>Runs the game once in its own process. Returns its report, or how the process ended if it wasn't the planned crash.</summary>
    private static string RunUntilCrash(string mode, string folder, int steps, int seed)
    {
        using var game = GameProcess.Start(mode, folder, steps.ToString(CultureInfo.InvariantCulture), seed.ToString(CultureInfo.InvariantCulture));
        var report = game.StandardOutput.ReadLine();
        game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        return report == null ? "did not start" : game.ExitCode == KilledExitCode ? report : $"ended with exit code {game.ExitCode}";
    }
}
