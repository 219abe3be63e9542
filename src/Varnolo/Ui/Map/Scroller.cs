using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Lists;

namespace Varnolo.Ui.Map;

/// <summary>
/// Scrolls to levels, with or without an animation, which a touch ends. The returned callbacks are called when the animation is over or, if there is none,
/// after a short time.
/// </summary>
public sealed class Scroller(ScrollView view) : Stagelet
{
    private const float Tolerance = 1e-6f;

    /// <summary>Positions are estimated as if the map had this many levels.</summary>
    private const float EstimatedLevels = 1000;

    /// <summary>How far the estimated range extends beyond both ends of the map, so that the first and last levels are at the very edge.</summary>
    private const float Overshoot = .004f;

    private Callback? _smoothScrollCallback;

    /// <summary>Jumps to roughly where a level is. Despite the name, it can be any level.</summary>
    public Callback ScrollToNextLevel(int level)
    {
        var shareOfLevels = level / EstimatedLevels;
        var position = float.Lerp(-Overshoot, 1 + Overshoot, shareOfLevels);
        var positionOnMap = Math.Clamp(position, 0, 1);
        LayoutUtility.SetNormalizedPosition(view, LayoutUtility.Axis.Horizontal, positionOnMap);
        return Callback.After(.2f);
    }

    /// <param name="ratio">Where in the view to place the element, from 0 (left edge) to 1 (right edge).</param>
    public void ScrollTo(Stagenode element, float ratio = .5f) =>
        LayoutUtility.SetNormalizedPosition(view, LayoutUtility.Axis.Horizontal, PositionOf(element, ratio));

    public Callback SmoothScrollTo(Stagenode element, float ratio = .5f) => GlideTo(PositionOf(element, ratio), secondsInPlace: .5f);

    public Callback SmoothScrollTo(Vector2 location, float ratio = .5f) =>
        GlideTo(LayoutUtility.GetScrollPosition(view, LayoutUtility.Axis.Horizontal, ratio, location), secondsInPlace: .2f);

    protected override void LateUpdate()
    {
        if (_smoothScrollCallback is not { } arrived || view.IsApproaching) return;
        _smoothScrollCallback = null;
        arrived.Call();
    }

    private float PositionOf(Stagenode element, float ratio) =>
        LayoutUtility.GetRecycleElementScrollPosition(view, LayoutUtility.Axis.Horizontal, ratio, element);

    private Callback GlideTo(float position, float secondsInPlace)
    {
        _smoothScrollCallback = null;
        if (Math.Abs(position - view.NormalizedPosition.X) < Tolerance) return Callback.After(secondsInPlace);
        view.ScrollTo(new(position, view.NormalizedPosition.Y));
        return _smoothScrollCallback = new();
    }
}
