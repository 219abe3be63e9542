using System.Numerics;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Lists;

namespace Varnolo.Ui.Map;

/// <summary>Scrolls to places without a node.</summary>
public static class ScrollerExtensions
{
    /// <summary>Positions are estimated as if the map had this many levels.</summary>
    private const float EstimatedLevels = 1000;

    /// <summary>How far the estimated range extends beyond both ends of the map, so that the first and last levels are at the very edge.</summary>
    private const float Overshoot = .004f;

    extension(Scroller scroller)
    {
        /// <summary>Jumps to roughly where a level is. Despite the name, it can be any level.</summary>
        public Callback ScrollToNextLevel(int level)
        {
            var shareOfLevels = level / EstimatedLevels;
            var position = float.Lerp(-Overshoot, 1 + Overshoot, shareOfLevels);
            var positionOnMap = Math.Clamp(position, 0, 1);
            LayoutUtility.SetNormalizedPosition(scroller.View, LayoutUtility.Axis.Horizontal, positionOnMap);
            return Callback.After(.2f);
        }

        public Callback SmoothScrollTo(Vector2 location, float ratio = .5f) =>
            scroller.GlideTo(LayoutUtility.GetScrollPosition(scroller.View, LayoutUtility.Axis.Horizontal, ratio, location), secondsInPlace: .2f);
    }
}
