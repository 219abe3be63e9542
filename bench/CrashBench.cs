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

    /// <summary>The messages with which the game reports its progress. Each is followed by a level, and the first one also by the number of gems.</summary>
    private const string Loaded = "loaded", Saving = "saving", Saved = "saved";

    /// <summary>What the game has reported between its start and the crash. Levels are 0 until they are reported.</summary>
    private sealed class Life
    {
        /// <summary>The level and the gems in the save that the game has loaded, or null if it crashed before that.</summary>
        public (int Level, int Gems)? Loaded { get; set; }

        /// <summary>The last level that the game has tried to save, and the last one for which it had the confirmation.</summary>
        public int AttemptedLevel { get; set; }

        public int SavedLevel { get; set; }
    }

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
                var hasStepLimit = random.Next(2) == 0;
                var steps = hasStepLimit ? random.Next(1, MaxSteps) : 0;
                var life = RunUntilCrash(folder, steps, killDelay: random.Next(MaxLifeMilliseconds));
                if (!IsIntact(life, savedLevel, attemptedLevel))
                {
                    Interlocked.Increment(ref losses);
                    Console.WriteLine(
                        $"Machine {machine}: saved level {savedLevel}, tried to save level {attemptedLevel}, loaded {life.Loaded} (level, gems) from {folder}");
                }
                var loadedLevel = life.Loaded?.Level ?? 0;
                savedLevel = Math.Max(life.SavedLevel, loadedLevel);
                attemptedLevel = Math.Max(life.AttemptedLevel, loadedLevel);
            }
            if (losses == 0) Directory.Delete(folder, recursive: true);
        });
        Console.WriteLine($"{crashes} crashes in {Stopwatch.GetElapsedTime(since).TotalSeconds:F0} s, {losses} losses");
        return losses == 0 ? 0 : 1;
    }

    /// <summary>
    /// Whether the game has loaded everything from before the last crash. The save that it was writing at that moment may or may not have been completed.
    /// </summary>
    private static bool IsIntact(Life life, int savedLevel, int attemptedLevel)
    {
        if (life.Loaded is not { } loaded) return false;
        // Each level pays one gem.
        return loaded.Gems == loaded.Level && loaded.Level >= savedLevel && loaded.Level <= attemptedLevel;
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
        Report(Loaded, state.NextLevel - 1, wallet.GetAmount("gem"));
        disk.StepsLeft = steps;

        var saga = state.Progress;
        while (true)
        {
            var level = saga.GetNextLevel();
            Report(Saving, level);
            saga.SetLevelResult(level, 3);
            saga.UnlockNextLevel();
            wallet.AddAmount("gem", 1);
            var isSaved = false;
            host.Run(async () => isSaved = (await Get<IGameStateService>().SaveImmediate()).IsSuccess);
            // Ignore saves that fail because the process is being killed.
            if (isSaved) Report(Saved, level);
        }

        static void Report(string kind, params int[] values)
        {
            Console.WriteLine($"{kind} {string.Join(' ', values)}");
            Console.Out.Flush();
        }
    }

    /// <summary>Runs the game once in its own process, from start to crash.</summary>
    /// <param name="steps">The number of file operations after which the process ends, or 0 to kill it after a delay.</param>
    /// <param name="killDelay">The time between loading and the crash, in milliseconds.</param>
    private static Life RunUntilCrash(string folder, int steps, int killDelay)
    {
        using var game = GameProcess.Start("crash-player", folder, steps.ToString(CultureInfo.InvariantCulture));
        var life = new Life();
        while (game.StandardOutput.ReadLine() is { } line)
        {
            var words = line.Split(' ');
            int[] values = [.. words[1..].Select(int.Parse)];
            switch (words[0])
            {
                case Loaded:
                    life.Loaded = (Level: values[0], Gems: values[1]);
                    if (steps == 0) Task.Delay(killDelay).ContinueWith(_ => game.Kill());
                    break;
                case Saving:
                    life.AttemptedLevel = values[0];
                    break;
                case Saved:
                    life.SavedLevel = values[0];
                    break;
            }
        }
        game.WaitForExit();
        return life;
    }
}
