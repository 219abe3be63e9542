using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Motion;

namespace Varnolo.Ui.Map;

/// <summary>The scenery that scrolls behind the islands. Each landscape fades into the next over the length of one segment.</summary>
public sealed class Scenery : Stagelet
{
    /// <summary>One landscape that fills the window.</summary>
    internal sealed class Layers
    {
        /// <summary>Moves the decorations only when the player touches the map; see <see cref="Pulser.Nudge"/>. A finite period would keep them moving.</summary>
        private static readonly Pulser.Pulse Sway = new(Pulser.AffectType.Position, new Vector2(0, -14), new Vector2(0, 14))
        {
            Period = float.PositiveInfinity,
        };

        private readonly Panorama[] _layers = [.. Landscape.All[0].Backdrops.Select(static layer => new Panorama(layer.Sprite, Landscape.Period))];
        private readonly SmallLifeLayer _sky = new(period: float.PositiveInfinity), _life = new(period: 1620);
        private readonly Group _group = new() { CatchesInput = false };
        private Landscape? _landscape;

        public Layers() =>
            Node = new Stagenode("Landscape")
            {
                _group,
                new Stagenode("Layer") { _layers[0] },
                new Stagenode("Sky") { _sky }.Fill(),
                _layers.Skip(1).Select(static layer => new Stagenode("Layer") { layer }),
                new Stagenode("Life") { _life, new DecorationPlacer(), new Pulser(Sway) }.Fill(),
            }.Fill();

        public Stagenode Node { get; }

        public void Hide() => Node.Active = false;

        public void Show(Landscape landscape, float alpha, float scrolled)
        {
            Node.Active = true;
            _group.Alpha = alpha;
            if (landscape != _landscape) SetLandscape(landscape);
            for (var i = 0; i < _layers.Length; i++)
            {
                _layers[i].Shift = scrolled * landscape.Backdrops[i].Speed;
                // While the landscape fades in, draw its layers completely, because the layers in front are still transparent.
                _layers[i].HiddenHeight = alpha < 1 ? 0 : landscape.Backdrops[i].CoveredHeight;
            }
            _life.Shift = scrolled * SmallLifeLayer.Speed;
        }

        private void SetLandscape(Landscape landscape)
        {
            _landscape = landscape;
            _sky.Things = landscape.SkyObjects;
            _life.Things = landscape.Life;
            _life.Node.SnapsToPixels = true;
            foreach (var (layer, backdrop) in _layers.Zip(landscape.Backdrops))
            {
                layer.Sprite = backdrop.Sprite;
                layer.Node.SnapsToPixels = true;
                if (backdrop.Height <= 0) layer.Node.Fill();
                else
                {
                    layer.Node.AnchorMin = default;
                    layer.Node.AnchorMax = new(1, 0);
                    layer.Node.Pivot = new(.5f, 0);
                    layer.Node.SizeDelta = new(0, backdrop.Height);
                }
            }
        }
    }

    private readonly Layers _below = new(), _above = new();

    protected override void Awake()
    {
        Node.Add(_below.Node);
        Node.Add(_above.Node);
    }

    /// <param name="middle">The centre of the view, as a position on the strip.</param>
    public void Show(float middle)
    {
        var segment = MapPositions.SegmentAt(middle);
        // The first segment of the landscape that begins nearest to the middle.
        var nearestStart = (int)MathF.Round(segment / Landscape.Segments) * Landscape.Segments;
        // A landscape fades in above the previous one, from half a segment before its start to half a segment after it.
        var alpha = Math.Clamp(segment - nearestStart + .5f, 0, 1);
        var isFadingIn = nearestStart > 0 && alpha is > 0 and < 1;
        if (isFadingIn)
        {
            _below.Show(Landscape.At(nearestStart - 1), alpha: 1, scrolled: middle);
            _above.Show(Landscape.At(nearestStart), alpha, scrolled: middle);
        }
        else
        {
            _below.Show(Landscape.At((int)segment), alpha: 1, scrolled: middle);
            _above.Hide();
        }
    }
}

/// <summary>Marks decorations that sway when the player touches the map.</summary>
internal sealed class DecorationPlacer : GComponent;

/// <summary>Clouds, birds and fish that repeat and scroll slightly more slowly than the islands, or things in the sky that do neither.</summary>
/// <param name="period">The distance at which the things repeat, in canvas pixels. Infinity for those in the sky.</param>
internal sealed class SmallLifeLayer(float period) : Graphic
{
    public const float Speed = .7f;

    public SmallLife[] Things { get; set; } = [];

    public float Shift { get; set; }

    protected override void Draw(DrawList list)
    {
        var isInSky = float.IsInfinity(period);
        foreach (var thing in Things)
        {
            if (isInSky) Show(list, thing, thing.Place.Center.X);
            else ShowRepeated(list, thing);
        }
    }

    private void ShowRepeated(DrawList list, SmallLife thing)
    {
        var edge = Node.Size.X / 2 + thing.Place.Width;
        var scrolled = thing.Place.Center.X - Shift % period;
        // Start with the first repetition that is visible at the left edge.
        var hiddenPeriods = MathF.Floor((scrolled + edge) / period);
        for (var x = scrolled - hiddenPeriods * period; x < edge; x += period) Show(list, thing, x);
    }

    private static void Show(DrawList list, SmallLife thing, float x) =>
        list.Sprite(thing.Sprite, Rect.Around(new Vector2(x, thing.Place.Center.Y), thing.Place.Size), Color.White with { A = thing.Alpha });
}
