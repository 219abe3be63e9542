using System.Diagnostics;
using System.Globalization;
using Stagix;
using Varnolo.App;
using Varnolo.Core.Files;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using static Bench.EventBench;
using GameClock = Varnolo.Core.Utilities.GameClock;

namespace Bench;

/// <summary>Completes events and takes their rewards, and ends the game after any step of a file. At the next start each event must have paid exactly once.</summary>
static class EventCrashBench
{
    private const int Machines = 4, LivesOfAFolder = 10, MostSteps = 40, StreakGems = 60, RaceGems = 150;
    private const float LongestStart = 300;

    public static int Run(int lives)
    {
        var (since, done, losses, rewards) = (Stopwatch.GetTimestamp(), 0, 0, 0);
        Parallel.For(0, Machines, new() { MaxDegreeOfParallelism = Machines }, machine =>
        {
            var random = new Random(machine);
            while (done < lives)
            {
                var (folder, isWhole, paid) = (Directory.CreateTempSubdirectory("events").FullName, true, 0);
                for (var life = 0; life < LivesOfAFolder && isWhole && Interlocked.Increment(ref done) <= lives; life++)
                {
                    var found = Live(folder, random.Next(1, MostSteps));
                    isWhole = found.StartsWith("whole", StringComparison.Ordinal);
                    if (isWhole) paid = int.Parse(found.Split(' ')[1], CultureInfo.InvariantCulture);
                    else Console.WriteLine($"Machine {machine}, life {life}: {found} in {folder}");
                }
                Interlocked.Add(ref rewards, paid);
                if (isWhole) Directory.Delete(folder, recursive: true);
                else Interlocked.Increment(ref losses);
            }
        });
        Console.WriteLine($"{lives} crashes among {rewards} rewards in {Stopwatch.GetElapsedTime(since).TotalSeconds:F0} s, {losses} losses");
        return losses == 0 ? 0 : 1;
    }

    /// <summary>The game as it runs until it is ended.</summary>
    public static void Play(string folder, int steps)
    {
        var disk = new LastingDisk();
        Disk.Local = disk;
        using var host = new HeadlessHost(dataFolder: folder);
        var game = new Game();
        host.Stage.Scenes.Persistent.Add(new Stagenode("Game") { game });
        host.Step();
        host.Run(() => game.Started, LongestStart);
        host.Run(() => Task.WhenAll(Get<PlayerProfileLoader>().Initialize(), Get<IStreakFusionService>().Initialize(), Get<IStarTournamentService>().Initialize()), LongestStart);
        var (streaks, races, popUps, wallet) = (Get<IStreakFusionSaveDataProvider>(), Get<IStarTournamentSaveDataProvider>(), Get<ILiveEventPopUpManager>(), Get<IWalletDataProvider>());
        if (streaks.HasOutstandingReward(out _)) streaks.RewardCollected();
        if (races.HasOutStandingReward(out _)) races.CollectedOutStandingReward();
        Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        var (should, found) = (streaks.CompletedCount * StreakGems + races.TournamentCount * RaceGems, wallet.GetAmount(WalletConst.GemID));
        Console.WriteLine(should == found ? $"whole {streaks.CompletedCount + races.TournamentCount}" : $"gems should be {should} and are {found}");
        Console.Out.Flush();
        disk.StepsLeft = steps;

        while (true)
        {
            // Each event has an end of its own, as in the weeks of a player.
            var now = new DateTime(2027, 1, 1, 0, 0, 0, DateTimeKind.Utc).AddDays(2 * (streaks.CompletedCount + races.TournamentCount));
            GameClock.Shift = now - DateTime.UtcNow;
            popUps.SetCurrentLiveEvent(new(LiveEventType.StreakFusion, "streakFusionOffer4", now.AddDays(1), now));
            Get<IStreakFusionService>().ActivateStreakFusion();
            while (streaks.TryIncreaseStreak()) host.Step();
            popUps.SetCurrentLiveEvent(new(LiveEventType.StarTournament, "starTournamentOffer1", now.AddHours(12), now));
            Get<IStarTournamentService>().ActivateStarTournament();
            // The others grow with the player. Only the first place pays the same each time.
            races.TryAddStars(1000 << Math.Min(20, races.TournamentCount));
            GameClock.Shift += TimeSpan.FromHours(13);
            Get<IStarTournamentService>().TryEndActiveTournament();
            host.Step();
            streaks.RewardCollected();
            host.Step();
            races.CollectedOutStandingReward();
            host.Step();
        }
    }

    private static string Live(string folder, int steps)
    {
        using var game = GameProcess.Start("event-player", folder, steps.ToString(CultureInfo.InvariantCulture));
        string? found = null;
        while (game.StandardOutput.ReadLine() is { } line)
            if (line.StartsWith("whole", StringComparison.Ordinal) || line.StartsWith("gems", StringComparison.Ordinal)) found = line;
        game.WaitForExit();
        return found ?? "did not start";
    }
}
