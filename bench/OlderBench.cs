using System.Diagnostics;
using Varnolo.Tests.LegacyBoard;
using Varnolo.Tests.Match.Older;

namespace Bench;

/// <summary>
/// Plays 10,000 games on the older board, and 1,000 duels between two machines and their referee. It stops at the first fault.
/// </summary>
static class OlderBench
{
    private const int Games = 10_000, Duels = 1000;

    public static void Run()
    {
        var watch = Stopwatch.StartNew();
        var (won, abandoned, continued) = FlowTrial.Play(Games);
        Console.WriteLine(
            $"{Games} games: {won} played to the end, {abandoned} abandoned, {continued} continued after a loss, in {watch.Elapsed.TotalSeconds:F0} s");
        watch.Restart();
        var powerups = Enumerable.Range(0, Duels).AsParallel().WithDegreeOfParallelism(4).Sum(SyncedTrial.Play);
        Console.WriteLine($"{Duels} duels with {powerups} powerups: all boards equal after every move, in {watch.Elapsed.TotalSeconds:F0} s");
    }
}
