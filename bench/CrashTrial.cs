using System.Diagnostics;
using System.Globalization;
using Stagix;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Repeatedly runs a game in the same folder and kills it after a random number of file operations. At each start, the game checks its data and reports either
/// a problem or the number of intact items.
/// </summary>
/// <param name="itemName">The name of the counted items for the output, in the plural.</param>
/// <param name="mode">The program argument that starts the game to be killed.</param>
/// <param name="lives">How often the game is started and killed, in all folders together.</param>
sealed class CrashTrial(string itemName, string mode, int lives)
{
    /// <summary>The timeout for starting the game, in seconds. It is long because the machine may be busy.</summary>
    public const float StartTimeout = 300;

    private const string Intact = "intact";

    /// <summary>The exit code of a killed process: 128 plus the number of the signal, SIGKILL.</summary>
    private const int KilledExitCode = 128 + 9;

    private int _startedLives, _losses, _itemCount;

    /// <summary>The number of games that run at the same time.</summary>
    public required int Machines { get; init; }

    public required int LivesPerFolder { get; init; }

    /// <summary>The game is killed before this many file operations.</summary>
    public required int MaxSteps { get; init; }

    /// <summary>Returns the exit code for the program: 0 if nothing was lost.</summary>
    public int Run()
    {
        var since = Stopwatch.GetTimestamp();
        Parallel.For(0, Machines, new() { MaxDegreeOfParallelism = Machines }, machine =>
        {
            var random = new Random(machine);
            while (_startedLives < lives) RunInNewFolder(machine, random);
        });
        Console.WriteLine($"{lives} crashes during {_itemCount} {itemName} in {Stopwatch.GetElapsedTime(since).TotalSeconds:F0} s, {_losses} losses");
        return _losses == 0 ? 0 : 1;
    }

    /// <summary>Starts the game and waits until its services are available.</summary>
    public static HeadlessHost Start(string folder, CrashingDisk disk)
    {
        Disk.Local = disk;
        var host = new HeadlessHost(dataFolder: folder);
        StartServices(host, StartTimeout);
        return host;
    }

    /// <summary>Called by the game after it has checked its data.</summary>
    /// <param name="problem">The problem found, or null if all data is intact.</param>
    public static void Report(string? problem, int count)
    {
        Console.WriteLine(problem ?? $"{Intact} {count}");
        Console.Out.Flush();
    }

    /// <summary>Runs several lives of one game. If it loses something, keeps the folder, so that the files can be examined.</summary>
    private void RunInNewFolder(int machine, Random random)
    {
        var folder = Directory.CreateTempSubdirectory(itemName).FullName;
        var items = 0;
        for (var life = 0; life < LivesPerFolder; life++)
        {
            if (Interlocked.Increment(ref _startedLives) > lives) break;
            var report = RunUntilCrash(folder, steps: random.Next(1, MaxSteps), seed: random.Next());
            if (_startedLives % 100 == 0) Console.WriteLine($"{_startedLives} crashes, {_losses} losses");
            if (!report.StartsWith(Intact, StringComparison.Ordinal))
            {
                Console.WriteLine($"Machine {machine}, life {life}: {report} in {folder}");
                Interlocked.Add(ref _itemCount, items);
                Interlocked.Increment(ref _losses);
                return;
            }
            items = int.Parse(report[Intact.Length..], CultureInfo.InvariantCulture);
        }
        Interlocked.Add(ref _itemCount, items);
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Runs the game once in its own process. Returns its report, or how the process ended if it wasn't the planned crash.</summary>
    private string RunUntilCrash(string folder, int steps, int seed)
    {
        using var game = GameProcess.Start(mode, folder, steps.ToString(CultureInfo.InvariantCulture), seed.ToString(CultureInfo.InvariantCulture));
        var report = game.StandardOutput.ReadLine();
        game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        if (report == null) return "did not start";
        return game.ExitCode == KilledExitCode ? report : $"ended with exit code {game.ExitCode}";
    }
}
