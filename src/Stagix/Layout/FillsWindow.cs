using System.Numerics;

namespace Stagix;

/// <summary>Keeps its node as large as the whole window, including the parts outside the canvas. Used for backdrops, shades and the bar at the bottom.</summary>
public sealed class FillsWindow : Layout
{
    /// <summary>How far a bar extends beyond the window, so that only the round corners at its top can be seen.</summary>
    private const float BarMargin = 64;

    private Rect _lastWindow;

    /// <summary>The lowest position of a bar's lower edge since the window last changed.</summary>
    private float _lowestBarEdge;

    /// <summary>For a bar along the bottom of the window, the position of its upper edge in the parent. Null to fill the whole window.</summary>
    public float? UpperEdge { get; init; }

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Stage.View.Visible);
        hash.Add(Node.Parent?.World ?? default);
        hash.Add(Node.Parent?.Size ?? default);
    }

    protected override void Arrange()
    {
        var window = Stage.View.Visible;
        var low = ToParent(new(window.XMin, window.YMin));
        var high = ToParent(new(window.XMax, window.YMax));
        if (UpperEdge is { } upperEdge)
        {
            low = new Vector2(low.X - BarMargin, KeepLowest(low.Y - BarMargin, window));
            high = new Vector2(high.X + BarMargin, upperEdge);
        }
        Node.Size = high - low;
        Node.Position = low + Node.Size * Node.Pivot;
    }

    /// <summary>
    /// Returns the lowest lower edge that the bar has had in this window. A bar that slides out of the window with its parent so keeps its height, and needn't
    /// be repainted every frame.
    /// </summary>
    private float KeepLowest(float edge, Rect window)
    {
        var isSameWindow = window == _lastWindow;
        _lastWindow = window;
        _lowestBarEdge = isSameWindow ? Math.Min(_lowestBarEdge, edge) : edge;
        return _lowestBarEdge;
    }

    private Vector2 ToParent(Vector2 canvas) => Node.Parent?.ToLocal(canvas / Canvas.PixelsPerUnit) ?? canvas;
}
