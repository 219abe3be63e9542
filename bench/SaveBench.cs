/*
 * Brings a player to level 1,000 in a temporary folder, then times 200 saves and 200 loads and
 * prints the median and the 95 % mark of each. The first game plays and saves. It is disposed
 * before a second one starts on the same folder, so that the loads read what the saves have
 * written.
 */
using System.Diagnostics;
using Stagix;
using Varnolo.Debug.Saves;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using static Gallery.RunningGame;
using GameStateService = Varnolo.Save.GameStateService;

namespace Bench;

/// <summary>Measures how long saving and loading take for a player at level 1,000.</summary>
static class SaveBench
{
    private const int Levels = 1000, Rounds = 200;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("saves").FullName;
        using (var host = Start(folder))
        {
            var save = Get<SaveGameManager>();
            var saga = Get<PlayerState>().Progress;
            while (saga.GetNextLevel() <= Levels) saga.SetLevelResult(saga.UnlockNextLevel() - 1, 3);
            var mainThreadTimes = new List<double>();
            var totalTimes = new List<double>();
            for (var i = 0; i < Rounds; i++)
            {
                // Stays outside the measured time, which starts just before SaveImmediate.
                save.ScheduleSave();
                var since = Stopwatch.GetTimestamp();
                // The call captures the state and returns. The rest happens on other threads.
                var saving = Get<IGameStateService>().SaveImmediate();
                mainThreadTimes.Add(Stopwatch.GetElapsedTime(since).TotalMilliseconds);
                // Runs the host until the save is done, so the total includes the main thread's
                // part, and rounds don't overlap.
                host.Run(() => saving);
                totalTimes.Add(Stopwatch.GetElapsedTime(since).TotalMilliseconds);
            }
            Console.WriteLine($"save, main thread  {Describe(mainThreadTimes)}");
            Console.WriteLine($"save, in total     {Describe(totalTimes)}");
        }

        using (var host = Start(folder))
        {
            var saves = (GameStateService)Get<IGameStateService>();
            var loadTimes = new List<double>();
            for (var i = 0; i < Rounds; i++)
            {
                var since = Stopwatch.GetTimestamp();
                host.Run(() => saves.TryLoadGameState(FileSaveType.LocalFile));
                // The loaded state still has the progression in serialized form, so turning it
                // back into an object counts as loading.
                new SagaProgression("").Deserialize(Get<Varnolo.Players.OlderSave.OlderGameStateService>().State!.SagaProgression);
                loadTimes.Add(Stopwatch.GetElapsedTime(since).TotalMilliseconds);
            }
            Console.WriteLine($"load               {Describe(loadTimes)}");
        }
        Directory.Delete(folder, recursive: true);
    }

    private static HeadlessHost Start(string folder)
    {
        var host = new HeadlessHost(dataFolder: folder);
        StartServices(host);
        host.Run(Get<PlayerProfileLoader>().Initialize);
        return host;
    }

    private static string Describe(List<double> times)
    {
        times.Sort();
        // For 200 times, these are the entries at index 100 and 190 of the sorted list. The list
        // must not be empty.
        return $"median {times[times.Count / 2]:F2} ms, 95 % under {times[times.Count * 95 / 100]:F2} ms";
    }
}
