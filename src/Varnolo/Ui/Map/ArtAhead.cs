using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Map;

/// <summary>
/// Has all that can ever glide by painted on other threads while the player looks at the map: first where he is, then
/// one landscape after another.
/// </summary>
internal sealed class ArtAhead(Func<int> segment) : Stagelet
{
    private const float SecondsOfRest = .5f;

    /// <summary>On finer screens the whole way would not fit into memory; then the next landscape must do.</summary>
    private const float FineDensity = 1.3f;

    private float _seconds, _density;

    protected override void Update()
    {
        // First the map itself; it must not wait for what comes later.
        if (!Stage.PaintsAhead || Stage.View.Density == _density || !IsMapShown()) return;
        _seconds += Stage.Clock.UnscaledDelta;
        if (_seconds < SecondsOfRest) return;
        _seconds = 0;
        _density = Stage.View.Density;
        Paint(segment() / Landscape.Segments, _density < FineDensity ? Landscape.All.Length : 2);
    }

    private bool IsMapShown()
    {
        for (var node = Node; node != null; node = node.Parent)
            if (node.Get<Curtain>() is { IsDown: true }) return false;
        return true;
    }

    private void Paint(int landscape, int left)
    {
        if (left == 0 || IsDestroyed) return;
        var layers = new Scenery.Layers();
        var node = new Stagenode("Landscape") { layers.Node, MapDisplay.OnStrip(new("Samples") { new Samples(Landscape.At(landscape * Landscape.Segments)) }) }
            .Fill();
        node.Add(new Curtain { Raised = () => { node.DestroyNow(); Paint(landscape + 1, left - 1); } });
        Node.Add(node);
        layers.Show(Landscape.At(landscape * Landscape.Segments), 1, 0);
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

            Show(landscape.Light, NextMark.LightPlace.Size);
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
