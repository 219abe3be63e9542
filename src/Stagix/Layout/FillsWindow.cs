using System.Numerics;

namespace Stagix;

/// <summary>Keeps its node as large as the whole window, including the parts outside the canvas. Used for backdrops and shades.</summary>
public sealed class FillsWindow : Layout
{
    private const float Margin = 64;

    private Rect _lastVisible;

    /// <summary>The lowest position of the window's lower edge in the parent since the window last changed.</summary>
    private float _lowestBottom;

    /// <summary>
    /// The position of the node's upper edge in the parent, for nodes along the bottom of the window. Their other edges are slightly outside the window.
    /// </summary>
    public float? UpperEdge { get; init; }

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
        if (UpperEdge is { } upperEdge)
        {
            UpdateLowestBottom(visible, low.Y);
            low = new Vector2(low.X - Margin, _lowestBottom - Margin);
            high = new Vector2(high.X + Margin, upperEdge);
        }
        Node.Size = high - low;
        Node.Position = low + Node.Size * Node.Pivot;
    }

    /// <summary>Keeps the node from shrinking while the parent slides across the window's edge. Otherwise it would be repainted every frame.</summary>
    private void UpdateLowestBottom(Rect visible, float bottom)
    {
        _lowestBottom = visible == _lastVisible ? Math.Min(_lowestBottom, bottom) : bottom;
        _lastVisible = visible;
    }

    private Vector2 ToParent(Vector2 canvas) => Node.Parent?.ToLocal(canvas / Canvas.PixelsPerUnit) ?? canvas;
}
