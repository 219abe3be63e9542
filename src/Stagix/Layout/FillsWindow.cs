using System.Numerics;

namespace Stagix;

/// <summary>Keeps its node as large as the whole window, including the parts outside the canvas. Used for backdrops and shades.</summary>
public sealed class FillsWindow : Layout
{
    private const float Beyond = 64;

    private Rect _seen;
    private float _foot;

    /// <summary>
    /// For nodes along the bottom of the window: the position of their upper edge in the parent. The other edges are
    /// then slightly outside the window.
    /// </summary>
    public float? Height { get; init; }

    protected override void Look(ref HashCode look)
    {
        look.Add(Stage.View.Visible);
        look.Add(Node.Parent?.World ?? default);
        look.Add(Node.Parent?.Size ?? default);
    }

    protected override void Arrange()
    {
        var visible = Stage.View.Visible;
        var low = InParent(new(visible.XMin, visible.YMin));
        var high = InParent(new(visible.XMax, visible.YMax));
        if (Height is { } height)
        {
            // Keeps its size while its parent slides across the window's edge. Otherwise every frame would paint a new picture.
            _foot = visible == _seen ? Math.Min(_foot, low.Y) : low.Y;
            _seen = visible;
            low = new Vector2(low.X, _foot) - new Vector2(Beyond);
            high = new(high.X + Beyond, height);
        }
        Node.Size = high - low;
        Node.Position = low + Node.Size * Node.Pivot;
    }

    private Vector2 InParent(Vector2 canvas) => Node.Parent?.ToLocal(canvas / Canvas.PixelsPerUnit) ?? canvas;
}
