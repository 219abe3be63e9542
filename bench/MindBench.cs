/*
 * Lets a Mind search random positions, one at a time, and prints the median, the 99th percentile
 * and the longest time that the searches took on this thread.
 */
using Varnolo.Match.Older;

namespace Bench;

/// <summary>Measures how long the older board's opponent thinks when it has every powerup.</summary>
static class MindBench
{
    private const int Positions = 1000, Depth = 3;

    public static void Run()
    {
        // The fixed seed gives each run the same positions, so that the times of two runs can be
        // compared.
        var random = new System.Random(7);
        MindPowerup[] powerups = [.. PowerupRule.All.Select(static rule => new MindPowerup(rule, rule.IsPerk ? 0 : 1, 1))];
        var mind = new Mind(Depth, new(Win: 100, FreeMove: 1, CaptureMove: 2, StoreValue: 2));
        var times = new List<double>();
        // The first 20 positions only warm up the JIT.
        for (var i = -20; i < Positions; i++)
        {
            int[] stones = [.. Enumerable.Range(0, BoardState.SlotCount).Select(slot => BoardRing.IsPit(slot) ? random.Next(0, 8) : random.Next(2, 12))];
            var start = ThreadTime.Milliseconds;
            mind.FindBestBoards(MindBoard.Root(new(25) { Powerups = powerups }, stones, i & 1));
            if (i >= 0) times.Add(ThreadTime.Milliseconds - start);
        }
        // Sorted times turn the percentiles into plain indices: of 1000 times, index 990 is the
        // 99th percentile.
        times.Sort();
        Console.WriteLine(
            $"{Positions} positions at depth {Depth}: median {times[Positions / 2]:F0} ms, "
            + $"99th percentile {times[Positions * 99 / 100]:F0} ms, longest {times[^1]:F0} ms");
    }
}
