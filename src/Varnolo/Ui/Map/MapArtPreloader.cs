using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Map;

/// <summary>
/// Paints what may soon scroll into view on other threads while the
/// player looks at the map: the current landscape and its neighbours.
/// </summary>
/// <param name="segment">Returns the segment in the middle of the view.</param>
internal sealed class MapArtPreloader(Func<int> segment) : Stagelet
{
    private const float SecondsOfRest = .5f;

    private readonly Queue<int> _left = new();
    private float _seconds;
    private (int Landscape, float Density) _here;
    private bool _isPainting;

    /// <summary>Art that was painted earlier may have been discarded for other screens.</summary>
    protected override void OnEnable()
    {
        _seconds = 0;
        _here = default;
        _left.Clear();
    }

    protected override void Update()
    {
        if (!Stage.PaintsAhead || _isPainting) return;
        var here = (Landscape: segment() / Landscape.Segments, Stage.View.Density);
        if (here != _here)
        {
            // The map itself comes first and must not wait for what is only needed later.
            if (!IsMapShown() || (_seconds += Stage.Clock.UnscaledDelta) < SecondsOfRest) return;
            // Start with the neighbour in the direction in which the player is scrolling.
            var step = here.Landscape < _here.Landscape ? -1 : 1;
            _here = here;
            _left.Clear();
            foreach (var next in (ReadOnlySpan<int>)[here.Landscape, here.Landscape + step, here.Landscape - step]) _left.Enqueue(next);
        }
        if (_left.TryDequeue(out var landscape) && landscape >= 0) Paint(Landscape.At(landscape * Landscape.Segments));
    }

    private bool IsMapShown()
    {
        for (var node = Node; node != null; node = node.Parent)
            if (node.Get<Curtain>() is { IsDown: true }) return false;
        return true;
    }

    private void Paint(Landscape landscape)
    {
        _isPainting = true;
        var layers = new Scenery.Layers();
        var node = new Stagenode("Landscape") { layers.Node, MapDisplay.OnStrip(new("Samples") { new Samples(landscape) }) }.Fill();
        node.Add(new Curtain { Raised = () => { node.Destroy(); _isPainting = false; } });
        Node.Add(node);
        layers.Show(landscape, 1, 0);
    }

    /// <summary>Every piece of a landscape, in the sizes that the map shows.</summary>
    private sealed class Samples(Landscape landscape) : Graphic
    {
        protected override void Draw(DrawList list)
        {
            foreach (var landmark in landscape.Landmarks) Show(landmark.Sprite, landmark.Size);
            foreach (var thing in landscape.Life.Concat(landscape.Heaven)) Show(thing.Sprite, thing.Place.Size);
            var land = landscape.Islands;
            foreach (var island in land.Awake.Concat(land.Asleep)) Show(island, Islands.PlainSize);
            Show(land.Next, Islands.NextSize);
            Show(land.Boss, Islands.BossSize);
            Show(land.Landmark, Islands.LandmarkSize);

            Show(landscape.Light, NextGoalMarker.LightPlace.Size);
            Show(LevelArt.DoneStone(null), LevelArt.DoneSize);
            for (var rank = 0; rank <= 5; rank++)
            {
                Show(LevelArt.DoneStone(rank), LevelArt.DoneSize);
                Show(LevelArt.DoneBoss(rank), LevelArt.BossSize);
            }
            Show(LevelArt.Later, LevelArt.LaterSize);
            Show(LevelArt.Boss, LevelArt.BossSize);
            Show(LevelArt.Chest, LevelArt.ChestSize);
            Show(LevelArt.OpenChest, LevelArt.OpenChestSize);
            Show(IslandArt.Bead, MapGround.BeadSize);
            Show(IslandArt.Hollow, MapGround.BeadSize);
            foreach (var number in new[] { LevelArt.DoneNumber, LevelArt.LaterNumber, LevelArt.BossNumber, LevelArt.LongBossNumber })
                number.Show(list, 1_234_567_890, default);

            void Show(Sprite sprite, Vector2 size) => list.Sprite(sprite, Rect.Around(default, size), Color.White);
        }
    }
}
