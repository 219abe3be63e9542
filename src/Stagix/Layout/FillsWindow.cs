using System.Numerics;

namespace Stagix;

/// <summary>Keeps its node as large as the whole window, including the parts outside the canvas. Used for backdrops and shades.</summary>
public sealed class FillsWindow : Layout
{
    private const float Margin = 64;

    private Rect _lastVisible;
    private float _bottom;

    /// <summary>
    /// The position of the node's upper edge in the parent, for nodes along the bottom of the window. Their other edges are slightly outside the window.
    /// </summary>
    public float? Height { get; init; }

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Stage.View.Visible);
        hash.Add(Node.Parent?.World ?? default);
        hash.Add(Node.Parent?.Size ?? default);
    }

    protected override void Arrange()
    {
        var visible = Stage.View.Visible;
        var low = ToParent(new(visible.XMin, visible.YMin));
        var high = ToParent(new(visible.XMax, visible.YMax));
        if (Height is { } height)
        {
            // Keep the size while the parent slides across the window's edge. Otherwise the node would be repainted every frame.
            _bottom = visible == _lastVisible ? Math.Min(_bottom, low.Y) : low.Y;
            _lastVisible = visible;
            low = new Vector2(low.X, _bottom) - new Vector2(Margin);
            high = new(high.X + Margin, height);
        }
        Node.Size = high - low;
        Node.Position = low + Node.Size * Node.Pivot;
    }

    private Vector2 ToParent(Vector2 canvas) => Node.Parent?.ToLocal(canvas / Canvas.PixelsPerUnit) ?? canvas;
}
