using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>
/// Cuts strips out of a rectangle: V along its height, H along its width. <c>Clip</c> takes where the strip begins and ends, <c>Sub</c> one of the two and its
/// size. A float is a share of the rectangle, from 0 at the lower or left edge to 1 at the opposite one. An int is a number of pixels from an edge. So
/// <c>ClipV(0f, 1f)</c> returns the whole rectangle, and <c>ClipV(0, 1)</c> cuts off one pixel at the top.
/// </summary>
internal static partial class MoreCoreExtensions
{
    public static Rect ClipV(this Rect rect, float fromShare, float toShare) =>
        rect with { Y = rect.Y + rect.Height * fromShare, Height = rect.Height * (toShare - fromShare) };

    public static Rect ClipV(this Rect rect, float fromShare, int pixelsFromTop) => rect.BandV(rect.Height * fromShare, rect.Height - pixelsFromTop);

    public static Rect ClipV(this Rect rect, int pixelsFromBottom, float toShare) => rect.BandV(pixelsFromBottom, rect.Height * toShare);

    public static Rect ClipV(this Rect rect, int pixelsFromBottom, int pixelsFromTop) => rect.BandV(pixelsFromBottom, rect.Height - pixelsFromTop);

    /// <summary>Returns a strip that begins at the share.</summary>
    public static Rect SubV(this Rect rect, float fromShare, int height) => rect with { Y = rect.Y + rect.Height * fromShare, Height = height };

    /// <summary>Returns a strip that ends at the share.</summary>
    public static Rect SubV(this Rect rect, int height, float toShare) => rect with { Y = rect.Y + rect.Height * toShare - height, Height = height };

    public static Rect SubVMin(this Rect rect, int pixelsFromBottom, int height) => rect with { Y = rect.Y + pixelsFromBottom, Height = height };

    public static Rect SubVMax(this Rect rect, int height, int pixelsFromTop) => rect with { Y = rect.YMax - height - pixelsFromTop, Height = height };

    /// <summary>The range from the lower to the upper edge.</summary>
    public static Vector2 GetYRange(this Rect rect) => new(rect.YMin, rect.YMax);

    // The following methods swap the axes, cut along the height, and swap them back.

    public static Rect ClipH(this Rect rect, float fromShare, float toShare) => rect.Flip().ClipV(fromShare, toShare).Flip();

    public static Rect ClipH(this Rect rect, float fromShare, int pixelsFromRight) => rect.Flip().ClipV(fromShare, pixelsFromRight).Flip();

    public static Rect ClipH(this Rect rect, int pixelsFromLeft, float toShare) => rect.Flip().ClipV(pixelsFromLeft, toShare).Flip();

    public static Rect ClipH(this Rect rect, int pixelsFromLeft, int pixelsFromRight) => rect.Flip().ClipV(pixelsFromLeft, pixelsFromRight).Flip();

    /// <summary>Returns a strip that begins at the share.</summary>
    public static Rect SubH(this Rect rect, float fromShare, int width) => rect.Flip().SubV(fromShare, width).Flip();

    /// <summary>Returns a strip that ends at the share.</summary>
    public static Rect SubH(this Rect rect, int width, float toShare) => rect.Flip().SubV(width, toShare).Flip();

    public static Rect SubHMin(this Rect rect, int pixelsFromLeft, int width) => rect.Flip().SubVMin(pixelsFromLeft, width).Flip();

    public static Rect SubHMax(this Rect rect, int width, int pixelsFromRight) => rect.Flip().SubVMax(width, pixelsFromRight).Flip();

    public static Vector2 GetXRange(this Rect rect) => new(rect.XMin, rect.XMax);

    public static Rect Inset(this Rect rect, float offsetX, float offsetY) => rect.Inset(new Vector4(offsetX, offsetY, offsetX, offsetY));

    public static Rect Inset(this Rect rect, Vector2 offset) => rect.Inset(offset.X, offset.Y);

    public static Rect Inset(this Rect rect, float offset) => rect.Inset(offset, offset);

    /// <param name="offset">The insets from the left, lower, right and upper edges.</param>
    public static Rect Inset(this Rect rect, Vector4 offset) =>
        new(rect.X + offset.X, rect.Y + offset.Y, rect.Width - (offset.X + offset.Z), rect.Height - (offset.Y + offset.W));

    /// <summary>Returns the smallest rectangle that contains all rectangles, or an empty one if there are none. Logs the first one for developers.</summary>
    public static Rect GetEnclosingRect(this IReadOnlyList<Rect> rects)
    {
        if (rects.Count == 0) return default;
        Stagix.Log.Info($"{rects[0]}");
        Stagix.Log.Info($"{rects[0].XMin} {rects[0].YMin}");
        return rects.Aggregate(static (enclosing, next) =>
        {
            var x = Math.Min(enclosing.XMin, next.XMin);
            var y = Math.Min(enclosing.YMin, next.YMin);
            return new(x, y, Math.Max(enclosing.XMax, next.XMax) - x, Math.Max(enclosing.YMax, next.YMax) - y);
        });
    }

    private static Rect BandV(this Rect rect, float from, float to) => rect with { Y = rect.Y + from, Height = to - from };

    private static Rect Flip(this Rect rect) => new(rect.Y, rect.X, rect.Height, rect.Width);
}
