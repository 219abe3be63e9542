using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>How a wide window shows a part of the canvas: larger, and usually in another place. Positions are relative to the centre of the canvas.</summary>
/// <param name="From">A point on the canvas.</param>
/// <param name="To">Where the wide window shows this point.</param>
internal readonly record struct WidePlace(Vector2 From, Vector2 To, float Scale)
{
    public static readonly WidePlace OnCanvas = new(default, default, 1);
}

/// <summary>Enlarges and moves its node in wide windows. In other windows, the node stays where it is on the canvas.</summary>
internal abstract class WideLayout : Layout
{
    private Vector2 _position;

    protected WidePlace Place => Stage.View.Visible.IsWide ? FindPlace(Stage.View.Visible) : WidePlace.OnCanvas;

    protected abstract WidePlace FindPlace(Rect wideWindow);

    protected override void Awake() => _position = Node.AnchoredPosition;

    protected sealed override void AddToHash(ref HashCode hash) => hash.Add(Place);

    protected sealed override void Arrange()
    {
        var (from, to, scale) = Place;
        Node.AnchoredPosition = to + (_position - from) * scale;
        Node.Scale = new(scale);
        Node.ArtScale = scale;
    }
}

/// <summary>Rearranges a part of a screen in wide windows: shows what is in one box of the canvas in another one, as large as it fits.</summary>
internal sealed class MovesInWideWindows(Rect from, Rect to) : WideLayout
{
    protected override WidePlace FindPlace(Rect wideWindow) =>
        new(from.Center, to.Center, Math.Min(to.Width / from.Width, to.Height / from.Height));
}

/// <summary>Gives its node another position and size in wide windows, without enlarging its contents.</summary>
/// <param name="findArea">Returns the node's area in the given window.</param>
internal sealed class ResizesInWideWindows(Func<Rect, Rect> findArea) : Layout
{
    private Rect _areaOnCanvas;

    private Rect Area => Stage.View.Visible.IsWide ? findArea(Stage.View.Visible) : _areaOnCanvas;

    protected override void Awake() => _areaOnCanvas = Rect.Around(Node.AnchoredPosition, Node.SizeDelta);

    protected override void AddToHash(ref HashCode hash) => hash.Add(Area);

    protected override void Arrange()
    {
        Node.AnchoredPosition = Area.Center;
        Node.SizeDelta = Area.Size;
    }
}
