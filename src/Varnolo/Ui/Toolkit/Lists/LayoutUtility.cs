using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Where things lie in a scroll view, and how far to scroll to bring them to a place in it.</summary>
public static class LayoutUtility
{
    public enum Axis { Horizontal = 0, Vertical = 1 }

    /// <summary>The room before the first element of a list and after the last.</summary>
    public readonly record struct Padding(float Start, float End);

    /// <summary>Whether any of the element can be seen.</summary>
    public static bool IsInViewport(Stagenode element, Stagenode viewport) => IsInViewport(element.GetWorldBounds(), viewport.GetWorldBounds());

    public static bool IsInViewport(Rect element, Rect viewport) =>
        element.XMax > viewport.XMin && viewport.XMax > element.XMin && element.YMax > viewport.YMin && viewport.YMax > element.YMin;

    /// <summary>The normalised position at which a place in the world lies at a share of the view, counted from its left or lower end.</summary>
    public static float GetScrollPosition(ScrollView view, Axis axis, float viewportRatio, Vector2 location)
    {
        var bounds = view.Content.GetWorldBounds();
        var length = GetAxis(axis, bounds.Size);
        var share = length == 0 ? 0 : (GetAxis(axis, location) - GetAxis(axis, new(bounds.X, bounds.Y))) / length;
        return PositionOf(view, axis, viewportRatio, share);
    }

    /// <summary>The same for the middle of an element.</summary>
    public static float GetRecycleElementScrollPosition(ScrollView view, Axis axis, float viewportRatio, Stagenode element) =>
        PositionOf(view, axis, viewportRatio, GetAxis(axis, CoreU.GetRangeWithinRectTransform(view.Content, element).Center));

    public static float GetNormalizedPosition(ScrollView view, Axis axis) => GetAxis(axis, view.NormalizedPosition);

    public static void SetNormalizedPosition(ScrollView view, Axis axis, float value) =>
        view.NormalizedPosition = SetAxis(axis, view.NormalizedPosition, value);

    public static float GetAxis(Axis axis, Vector2 vector) => axis == Axis.Vertical ? vector.Y : vector.X;

    internal static Vector2 SetAxis(Axis axis, Vector2 vector, float value) => axis == Axis.Vertical ? vector with { Y = value } : vector with { X = value };

    /// <summary>How far the content is scrolled, from 0 to 1, when a place on it lies at a share of the view. Null when all of it can be seen.</summary>
    internal static float? ShareScrolled(float content, float view, float viewportRatio, float place)
    {
        var ratio = Math.Clamp(viewportRatio, 0, 1);
        var room = content - view;
        return room <= 0 ? null : Math.Clamp((place - ratio * view) / room, 0, 1);
    }

    private static float PositionOf(ScrollView view, Axis axis, float viewportRatio, float share)
    {
        var content = GetAxis(axis, view.Content.Size);
        return ShareScrolled(content, GetAxis(axis, view.Node.Size), viewportRatio, share * content) ?? 0;
    }
}
