using System.Diagnostics;
using System.Globalization;
using Stagix;
using Varnolo.Players;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Repeatedly kills and restarts the game while it saves: half of the time after a given number of file operations, otherwise at a random moment. Everything in
/// a completed save must survive, and the wallet must match the progress on the map.
/// </summary>
static class CrashBench
{
    private const int Machines = 6, MaxLifeMilliseconds = 400, MaxSteps = 60;

    public static int Run(int crashes)
    {
        var since = Stopwatch.GetTimestamp();
        var crashCount = 0;
        var losses = 0;
        Parallel.For(0, Machines, new() { MaxDegreeOfParallelism = Machines }, machine =>
        {
            var random = new Random(machine);
            var folder = Directory.CreateTempSubdirectory("crashes").FullName;
            var savedLevel = 0;
            var attemptedLevel = 0;
            while (Interlocked.Increment(ref crashCount) <= crashes)
            {
                var life = RunUntilCrash(folder, random.Next(2) == 0 ? random.Next(1, MaxSteps) : 0, random.Next(MaxLifeMilliseconds));
                if (life.Loaded is not var (level, gems) || gems != level || level < savedLevel || level > attemptedLevel)
                {
                    Interlocked.Increment(ref losses);
                    Console.WriteLine(
                        $"Machine {machine}: saved level {savedLevel}, tried to save level {attemptedLevel}, loaded {life.Loaded} (level, gems) from {folder}");
                }
                savedLevel = Math.Max(life.Saved, life.Loaded?.Level ?? 0);
                attemptedLevel = Math.Max(life.Attempted, life.Loaded?.Level ?? 0);
            }
            if (losses == 0) Directory.Delete(folder, recursive: true);
        });
        Console.WriteLine($"{crashes} crashes in {Stopwatch.GetElapsedTime(since).TotalSeconds:F0} s, {losses} losses");
        return losses == 0 ? 0 : 1;
    }

    /// <summary>Runs the game until it is killed. It prints what it loaded, what it is about to save and what has been saved.</summary>
    /// <param name="steps">The number of file operations after which the process ends, or 0 for no limit.</param>
    public static void Play(string folder, int steps)
    {
        // Exit when the parent process does.
        Task.Run(static () =>
        {
            Console.In.ReadToEnd();
            Environment.Exit(0);
        });
        var disk = new CrashingDisk();
        Disk.Local = disk;
        using var host = new HeadlessHost(dataFolder: folder);
        StartServices(host);
        host.Run(Get<PlayerProfileLoader>().Initialize);
        var state = Get<PlayerState>();
        var wallet = Get<IWalletDataProvider>();
        Report("loaded", state.NextLevel - 1, wallet.GetAmount("gem"));
        disk.StepsLeft = steps;

        var saga = state.Progress;
        while (true)
        {
            var level = saga.GetNextLevel();
            Report("saving", level);
            saga.SetLevelResult(level, 3);
            saga.UnlockNextLevel();
            wallet.AddAmount("gem", 1);
            var isSaved = false;
            host.Run(async () => isSaved = (await Get<IGameStateService>().SaveImmediate()).IsSuccess);
            // Ignore saves that fail because the process is being killed.
            if (isSaved) Report("saved", level);
        }

        static void Report(string kind, params int[] values)
        {
            Console.WriteLine($"{kind} {string.Join(' ', values)}");
            Console.Out.Flush();
        }
    }

    private sealed record Life((int Level, int Gems)? Loaded, int Attempted, int Saved);

    /// <summary>Runs the game once in its own process, from start to crash.</summary>
    private static Life RunUntilCrash(string folder, int steps, int killDelay)
    {
        using var game = GameProcess.Start("crash-player", folder, steps.ToString(CultureInfo.InvariantCulture));
        var life = new Life(null, 0, 0);
        while (game.StandardOutput.ReadLine() is { } line)
        {
            int[] values = [.. line.Split(' ')[1..].Select(int.Parse)];
            switch (line.Split(' ')[0])
            {
                case "loaded":
                    life = life with { Loaded = (values[0], values[1]) };
                    if (steps == 0) Task.Delay(killDelay).ContinueWith(_ => game.Kill());
                    break;
                case "saving":
                    life = life with { Attempted = values[0] };
                    break;
                case "saved":
                    life = life with { Saved = values[0] };
                    break;
            }
        }
        game.WaitForExit();
        return life;
    }
}
