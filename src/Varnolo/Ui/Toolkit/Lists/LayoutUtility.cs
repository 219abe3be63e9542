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

    /// <summary>The normalised scroll position that shows a world position at a share of the view, from its left or lower end.</summary>
    public static float GetScrollPosition(ScrollView view, Axis axis, float viewportRatio, Vector2 location)
    {
        var bounds = view.Content.GetWorldBounds();
        var length = GetAxis(axis, bounds.Size);
        var share = length == 0 ? 0 : (GetAxis(axis, location) - GetAxis(axis, new(bounds.X, bounds.Y))) / length;
        return PositionOf(view, axis, viewportRatio, share);
    }

    /// <summary>The same for the centre of an element.</summary>
    public static float GetRecycleElementScrollPosition(ScrollView view, Axis axis, float viewportRatio, Stagenode element) =>
        PositionOf(view, axis, viewportRatio, GetAxis(axis, CoreU.GetRangeWithinRectTransform(view.Content, element).Center));

    public static float GetNormalizedPosition(ScrollView view, Axis axis) => GetAxis(axis, view.NormalizedPosition);

    public static void SetNormalizedPosition(ScrollView view, Axis axis, float value) =>
        view.NormalizedPosition = SetAxis(axis, view.NormalizedPosition, value);

    public static float GetAxis(Axis axis, Vector2 vector) => axis == Axis.Vertical ? vector.Y : vector.X;

    internal static Vector2 SetAxis(Axis axis, Vector2 vector, float value) => axis == Axis.Vertical ? vector with { Y = value } : vector with { X = value };

    /// <summary>How far to scroll, from 0 to 1, to show a place at a given share of the view. Null when everything is visible.</summary>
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
