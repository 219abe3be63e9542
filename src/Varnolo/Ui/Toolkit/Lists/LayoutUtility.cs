using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Calculates positions in a scroll view, and how far to scroll to bring an element to a given place.</summary>
public static class LayoutUtility
{
    public enum Axis { Horizontal = 0, Vertical = 1 }

    /// <summary>The space before the first element of a list and after the last.</summary>
    public readonly record struct Padding(float Start, float End);

    /// <summary>Whether any part of the element is visible.</summary>
    public static bool IsInViewport(Stagenode element, Stagenode viewport) => IsInViewport(element.GetWorldBounds(), viewport.GetWorldBounds());

    public static bool IsInViewport(Rect element, Rect viewport) =>
        element.XMax > viewport.XMin && viewport.XMax > element.XMin && element.YMax > viewport.YMin && viewport.YMax > element.YMin;

    /// <summary>Returns the normalised scroll position that shows a world position at a given place in the view.</summary>
    /// <param name="viewportRatio">The place in the view, from 0 for its left or lower end to 1.</param>
    public static float GetScrollPosition(ScrollView view, Axis axis, float viewportRatio, Vector2 location)
    {
        var bounds = view.Content.GetWorldBounds();
        var contentStart = GetAxis(axis, new Vector2(bounds.X, bounds.Y));
        var contentLength = GetAxis(axis, bounds.Size);
        var contentRatio = contentLength == 0 ? 0 : (GetAxis(axis, location) - contentStart) / contentLength;
        return ToScrollPosition(view, axis, viewportRatio, contentRatio);
    }

    /// <summary>Like <see cref="GetScrollPosition"/>, but for the centre of an element in the view's content.</summary>
    public static float GetRecycleElementScrollPosition(ScrollView view, Axis axis, float viewportRatio, Stagenode element)
    {
        var rangeInContent = CoreU.GetRangeWithinRectTransform(view.Content, element);
        return ToScrollPosition(view, axis, viewportRatio, contentRatio: GetAxis(axis, rangeInContent.Center));
    }

    public static float GetNormalizedPosition(ScrollView view, Axis axis) => GetAxis(axis, view.NormalizedPosition);

    public static void SetNormalizedPosition(ScrollView view, Axis axis, float value) =>
        view.NormalizedPosition = SetAxis(axis, view.NormalizedPosition, value);

    public static float GetAxis(Axis axis, Vector2 vector) => axis == Axis.Vertical ? vector.Y : vector.X;

    internal static Vector2 SetAxis(Axis axis, Vector2 vector, float value) => axis == Axis.Vertical ? vector with { Y = value } : vector with { X = value };

    /// <summary>Returns how far to scroll, from 0 to 1, to show a place in the content at <paramref name="viewportRatio"/>.</summary>
    /// <param name="position">The distance of the place from the beginning of the content.</param>
    internal static float FindScrolledShare(float contentLength, float viewLength, float viewportRatio, float position)
    {
        var scrollRange = contentLength - viewLength;
        if (scrollRange <= 0) return 0;
        var viewStart = position - Math.Clamp(viewportRatio, 0, 1) * viewLength;
        return Math.Clamp(viewStart / scrollRange, 0, 1);
    }

    /// <param name="contentRatio">The place in the content, from 0 for its left or lower end to 1.</param>
    private static float ToScrollPosition(ScrollView view, Axis axis, float viewportRatio, float contentRatio)
    {
        var contentLength = GetAxis(axis, view.Content.Size);
        var viewLength = GetAxis(axis, view.Node.Size);
        return FindScrolledShare(contentLength, viewLength, viewportRatio, position: contentRatio * contentLength);
    }
}
