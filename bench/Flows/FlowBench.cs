using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Visits;
using Varnolo.Online;
using Varnolo.Tests;

namespace Bench.Flows;

/// <summary>
/// Lets simulated players of all kinds press random buttons in the real game, close it and come back. Prints every loss, double payment, dead end and error,
/// with the seed that reproduces it.
/// </summary>
static class FlowBench
{
    private const int MaxSteps = 1500, PrintedSteps = 30;

    /// <summary>The levels at which players start. 0 means an empty data folder.</summary>
    private static readonly int[] Levels = [0, 5, 17, 60, 250, 995];

    /// <param name="kind">The kind of player, or null for all kinds in turn.</param>
    /// <param name="minutes">The time for each kind.</param>
    public static int Run(string? kind, double minutes, int seed)
    {
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        var players = Array.FindAll(FlowPlayer.All, player => kind == null || player.Name == kind);
        if (players.Length == 0)
        {
            var kinds = string.Join(", ", FlowPlayer.All.Select(static player => player.Name));
            Console.WriteLine($"There is no kind of player called '{kind}'. Choose from {kinds}");
            return 1;
        }
        var faults = 0;
        foreach (var player in players)
        {
            var end = Environment.TickCount64 + minutes * 60_000;
            while (Environment.TickCount64 < end)
            {
                faults += Play(player, seed, end);
                seed++;
            }
        }
        Console.WriteLine($"{faults} faults");
        return faults == 0 ? 0 : 1;
    }

    /// <summary>Plays one game in an empty folder, and returns the number of faults.</summary>
    /// <param name="end">When to stop, in the milliseconds of <see cref="Environment.TickCount64"/>.</param>
    private static int Play(FlowPlayer player, int seed, double end)
    {
        var level = Levels[seed % Levels.Length];
        Console.WriteLine($"{player.Name} {seed}, {(level == 0 ? "a newcomer" : $"from level {level}")}");
        GameClock.Source = new StageTime(new(2026, 12, 25, 9, 0, 0, TimeSpan.Zero));
        GameClock.Shift = TimeSpan.Zero;
        var folder = Directory.CreateTempSubdirectory("flow").FullName;
        var faults = new Faults(PrintedSteps);
        using (Log.AddSink(faults))
        {
            try
            {
                using var visit = new FlowVisit(player, level, seed, folder, faults);
                for (var i = 0; i < MaxSteps && Environment.TickCount64 < end; i++) visit.ActOnce();
                Console.WriteLine($"  {visit}");
            }
            catch (Exception exception)
            {
                faults.Report($"CRASH {exception}");
            }
        }
        TestFolder.Delete(folder);
        return faults.Count;
    }
}
