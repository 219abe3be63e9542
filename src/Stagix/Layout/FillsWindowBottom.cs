using System.Numerics;

namespace Stagix;

/// <summary>Makes its node a bar that fills the bottom of the window.</summary>
/// <param name="upperEdge">The position of the bar's upper edge in the parent.</param>
public sealed class FillsWindowBottom(float upperEdge) : FillsWindow
{
    /// <summary>How far the bar extends beyond the window, so that only the round corners at its top can be seen.</summary>
    private const float Margin = 64;

    private Rect _lastWindow;

    /// <summary>The lowest position of the lower edge since the window last changed.</summary>
    private float _lowestEdge;

    protected override void Cover(Vector2 low, Vector2 high) =>
        base.Cover(new Vector2(low.X - Margin, KeepLowest(low.Y - Margin)), new Vector2(high.X + Margin, upperEdge));

    /// <summary>
    /// Returns the lowest lower edge that the bar has had in this window. This way, a bar that slides out of the window with its parent keeps its height, and
    /// needn't be repainted every frame.
    /// </summary>
    private float KeepLowest(float edge)
    {
        var window = Stage.View.Visible;
        var isSameWindow = window == _lastWindow;
        _lastWindow = window;
        _lowestEdge = isSameWindow ? Math.Min(_lowestEdge, edge) : edge;
        return _lowestEdge;
    }
}
