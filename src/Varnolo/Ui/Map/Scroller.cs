using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Lists;

namespace Varnolo.Ui.Map;

/// <summary>Scrolls to the elements of a view.</summary>
public sealed class Scroller(ScrollView view) : Stagelet
{
    private const float Tolerance = 1e-6f;

    private Callback? _smoothScrollCallback;

    internal ScrollView View => view;

    /// <summary>Jumps to an element.</summary>
    /// <param name="ratio">Where in the view to place the element, from 0 (left edge) to 1 (right edge).</param>
    public void ScrollTo(Stagenode element, float ratio = .5f) =>
        LayoutUtility.SetNormalizedPosition(view, LayoutUtility.Axis.Horizontal, FindPosition(element, ratio));

    /// <summary>Glides to an element, until the player touches the view. The returned callback is called when the view has stopped.</summary>
    /// <param name="ratio">See <see cref="ScrollTo"/>.</param>
    public Callback SmoothScrollTo(Stagenode element, float ratio = .5f) => GlideTo(FindPosition(element, ratio), secondsInPlace: .5f);

    /// <param name="secondsInPlace">When to call the returned callback if the view is already there.</param>
    internal Callback GlideTo(float position, float secondsInPlace)
    {
        _smoothScrollCallback = null;
        if (Math.Abs(position - view.NormalizedPosition.X) < Tolerance) return Callback.After(secondsInPlace);
        view.ScrollTo(new(position, view.NormalizedPosition.Y));
        return _smoothScrollCallback = new();
    }

    protected override void LateUpdate()
    {
        if (_smoothScrollCallback is not { } stopped || view.IsApproaching) return;
        _smoothScrollCallback = null;
        stopped.Call();
    }

    private float FindPosition(Stagenode element, float ratio) =>
        LayoutUtility.GetRecycleElementScrollPosition(view, LayoutUtility.Axis.Horizontal, ratio, element);
}
