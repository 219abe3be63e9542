using Varnolo.Ui.Toolkit.Values;

namespace Varnolo.Ui.Toolkit.Lists;

internal static class LayoutRecyclerExtensions
{
    extension<TElement>(LayoutRecycler<TElement> list)
    {
        /// <summary>The duration and curve of smooth scrolling.</summary>
        public CurvedApproacher SmoothScroller
        {
            get => new() { Time = list.SmoothScrollSeconds, Curve = list.SmoothScrollCurve };
            set
            {
                list.SmoothScrollSeconds = value.Time;
                list.SmoothScrollCurve = value.Curve;
            }
        }
    }
}
