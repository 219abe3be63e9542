using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Map;

/// <summary>
/// Paints the current landscape and its neighbours on other threads while the player looks at the map, because they may soon scroll into view.
/// </summary>
/// <param name="getSegment">Returns the segment in the middle of the view.</param>
internal sealed class MapArtPreloader(Func<int> getSegment) : Stagelet
{
    private const float StartDelaySeconds = .5f;

    private readonly Queue<int> _indexesToPaint = new();

    /// <summary>How many seconds the preloader has waited since the map appeared.</summary>
    private float _secondsWaited;

    /// <summary>The view for which landscapes were last queued, or the default value if there is none.</summary>
    private (int LandscapeIndex, float Density) _queuedView;
    private bool _isPainting;

    /// <summary>Starts again whenever the map is shown, because its art may have been discarded to make room for other screens.</summary>
    protected override void OnEnable()
    {
        _secondsWaited = 0;
        _queuedView = default;
        _indexesToPaint.Clear();
    }

    protected override void Update()
    {
        if (!Stage.PaintsAhead || _isPainting) return;
        var view = (LandscapeIndex: getSegment() / Landscape.Segments, Stage.View.Density);
        if (view != _queuedView)
        {
            if (!IsMapShown()) return;
            // Wait a moment after the map has appeared, so that its visible part is painted first.
            _secondsWaited += Stage.Clock.UnscaledDelta;
            if (_secondsWaited < StartDelaySeconds) return;
            QueueLandscapes(view.LandscapeIndex, isScrollingBack: view.LandscapeIndex < _queuedView.LandscapeIndex);
            _queuedView = view;
        }
        if (_indexesToPaint.TryDequeue(out var index) && index >= 0) Paint(Landscape.At(index * Landscape.Segments));
    }

    /// <summary>Queues the current landscape, then the one that the player is scrolling towards, and finally the one behind them.</summary>
    private void QueueLandscapes(int current, bool isScrollingBack)
    {
        var step = isScrollingBack ? -1 : 1;
        _indexesToPaint.Clear();
        _indexesToPaint.Enqueue(current);
        _indexesToPaint.Enqueue(current + step);
        _indexesToPaint.Enqueue(current - step);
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
        var node = new Stagenode("Landscape") { layers.Node, MapDisplay.AtMapScale(new("Samples") { new Samples(landscape) }) }.Fill();
        // The curtain is raised as soon as everything behind it has been painted.
        node.Add(new Curtain { Raised = EndPainting });
        Node.Add(node);
        layers.Show(landscape, alpha: 1, scrolled: 0);

        void EndPainting()
        {
            node.Destroy();
            _isPainting = false;
        }
    }

    /// <summary>Draws every piece of a landscape in the sizes that the map uses.</summary>
    private sealed class Samples(Landscape landscape) : Graphic
    {
        protected override void Draw(DrawList list)
        {
            foreach (var landmark in landscape.Landmarks) Show(landmark.Sprite, landmark.Size);
            foreach (var thing in landscape.Life.Concat(landscape.SkyObjects)) Show(thing.Sprite, thing.Place.Size);
            var islands = landscape.Islands;
            foreach (var island in islands.Reached.Concat(islands.Unreached)) Show(island, Islands.PlainSize);
            Show(islands.Next, Islands.NextSize);
            Show(islands.Boss, Islands.BossSize);
            Show(islands.Landmark, Islands.LandmarkSize);

            Show(landscape.Light, NextGoalMarker.LightPlace.Size);
            Show(LevelArt.DoneStone(null), LevelArt.DoneSize);
            for (var rank = 0; rank <= (int)Rank.Perfect; rank++)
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
            // Use a number that contains every digit, so that all of them are painted.
            foreach (var number in new[] { LevelArt.DoneNumber, LevelArt.LaterNumber, LevelArt.BossNumber, LevelArt.LongBossNumber })
                number.Show(list, 1_234_567_890, default);

            void Show(Sprite sprite, Vector2 size) => list.Sprite(sprite, Rect.Around(default, size), Color.White);
        }
    }
}
