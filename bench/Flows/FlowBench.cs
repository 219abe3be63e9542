using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Visits;
using Varnolo.Online;

namespace Bench.Flows;

/// <summary>
/// Players of all kinds go through the real game at random, end it and come again, while somebody keeps books of what they
/// own and were promised. Every loss, double payment, dead end and error is told, with the seed that leads there again.
/// </summary>
static class FlowBench
{
    private const int Steps = 1500, StepsTold = 30;

    /// <summary>Where players begin, the first of them in an empty folder.</summary>
    private static readonly int[] Levels = [0, 5, 17, 60, 250, 995];

    /// <param name="kind">Null for all, one after the other.</param>
    /// <param name="minutes">For each of them.</param>
    public static int Run(string? kind, double minutes, int seed)
    {
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        var players = Array.FindAll(FlowPlayer.All, player => kind == null || player.Name == kind);
        if (players.Length == 0)
        {
            Console.WriteLine($"There is no {kind}, but {string.Join(", ", FlowPlayer.All.Select(static player => player.Name))}");
            return 1;
        }
        var faults = 0;
        foreach (var player in players)
            for (var end = Environment.TickCount64 + minutes * 60_000; Environment.TickCount64 < end; seed++) faults += Play(player, seed, end);
        Console.WriteLine($"{faults} faults");
        return faults == 0 ? 0 : 1;
    }

    private static int Play(FlowPlayer player, int seed, double end)
    {
        var level = Levels[seed % Levels.Length];
        Console.WriteLine($"{player.Name} {seed}, {(level == 0 ? "a newcomer" : $"from level {level}")}");
        GameClock.Source = new StageTime(new(2026, 12, 25, 9, 0, 0, TimeSpan.Zero));
        GameClock.Shift = TimeSpan.Zero;
        var folder = Directory.CreateTempSubdirectory("flow").FullName;
        var faults = new Faults(StepsTold);
        using (Log.AddSink(faults))
        {
            try
            {
                using var visit = new FlowVisit(player, level, seed, folder, faults);
                for (var i = 0; i < Steps && Environment.TickCount64 < end; i++) visit.GoOn();
                Console.WriteLine($"  {visit}");
            }
            catch (Exception crash)
            {
                faults.Tell($"CRASH {crash}");
            }
        }
        Directory.Delete(folder, recursive: true);
        return faults.Count;
    }
}
