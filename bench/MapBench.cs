using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Map;
using Varnolo.Ui.Widgets;

namespace Bench;

/// <summary>
/// Measures update, layout and painting of frames during one fling over the whole map, from level 1 to 1,000, rendered on the CPU. The median must stay below
/// 5 ms, and 99 % of the frames below 10 ms. Run it with the build that players get, as for <see cref="PopupBench"/>.
/// </summary>
static class MapBench
{
    private const int FlingFrames = 900;

    private sealed class HalfWay : INodeSaveDataProvider
    {
        public int MaxPlayerProgress => 516;
        public int NextBossChest => 520;
        public int GetRank(int level) => level < MaxPlayerProgress ? 1 + level % 3 : 0;
        public ChestNodeState GetChestState(int level) => level < NextBossChest ? ChestNodeState.Completed : ChestNodeState.Locked;
    }

    private static readonly HalfWay Progress = new();

    public static void Run()
    {
        foreach (var (width, height) in new[] { (1080, 1920), (1920, 1080) })
        {
            using var painted = new PaintedHost(width, height);
            var map = new MapDisplay(new(static () => Progress)) { Portrait = Faces.Of("You", Palette.Sun) };
            painted.Host.Stage.Scenes.Show("Map",
            [
                map.Build(),
                new Wallet(new(GemArt.Gem, 1_250), new(TreasureArt.Heart, 5), new(TreasureArt.Star, 8)).At(Grid.Margin, Grid.Margin),
                PlaceBar.ShowAll(Phrases.PlaceMap),
            ]);
            // Leave time to paint ahead, as when the player looks at the map.
            painted.Frames(60);
            while (map.Node.GetBelow<Curtain>() != null) painted.Frame();

            var view = map.Node.GetBelow<ScrollView>()!;
            view.NormalizedPosition = Vector2.Zero;
            painted.Frames(10);
            // A gliding view loses most of its speed within a second, so set the speed again every frame.
            var speed = MapPositions.Length / (FlingFrames / 60f);
            var allocatedBytes = GC.GetAllocatedBytesForCurrentThread();
            var frames = new double[FlingFrames];
            for (var i = 0; i < frames.Length; i++)
            {
                view.Velocity = new(-speed, 0);
                frames[i] = painted.Frame();
            }
            allocatedBytes = GC.GetAllocatedBytesForCurrentThread() - allocatedBytes;
            var sorted = frames.Order().ToArray();
            Console.WriteLine(
                $"{width} × {height}: median {sorted[FlingFrames / 2]:F1} ms, 99th percentile {sorted[FlingFrames * 99 / 100]:F1} ms, "
                + $"longest {sorted[^1]:F1} ms; {allocatedBytes / (MapPositions.Segments * 1024.0):F1} KB allocated per map segment; "
                + $"ended at level {map.Pool.CurrentMax}");
            var longest = frames.Index().OrderByDescending(static frame => frame.Item).Take(10)
                .Select(static frame => $"{frame.Item:F0} (frame {frame.Index})");
            Console.WriteLine($"  the ten longest: {string.Join(' ', longest)}");
        }
    }
}
