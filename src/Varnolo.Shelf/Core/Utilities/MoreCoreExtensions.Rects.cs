using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>
/// Cuts strips out of a rectangle along its height (V) or width (H). <c>Clip</c> takes where the strip begins and ends, <c>Sub</c> one of them and its size.
/// Floats are fractions of the height or width, measured from the lower or left edge. <c>minPixel</c> is a distance in pixels from that edge, and
/// <c>maxPixel</c> one from the opposite edge.
/// </summary>
internal static partial class MoreCoreExtensions
{
    public static Rect ClipV(this Rect rect, float min, float max) => rect with { Y = rect.Y + rect.Height * min, Height = rect.Height * (max - min) };

    public static Rect ClipV(this Rect rect, float min, int maxPixel) => rect.BandV(rect.Height * min, rect.Height - maxPixel);

    public static Rect ClipV(this Rect rect, int minPixel, float max) => rect.BandV(minPixel, rect.Height * max);

    public static Rect ClipV(this Rect rect, int minPixel, int maxPixel) => rect.BandV(minPixel, rect.Height - maxPixel);

    public static Rect SubV(this Rect rect, float min, int height) => rect with { Y = rect.Y + rect.Height * min, Height = height };

    public static Rect SubV(this Rect rect, int height, float max) => rect with { Y = rect.Y + rect.Height * max - height, Height = height };

    public static Rect SubVMin(this Rect rect, int minPixels, int height) => rect with { Y = rect.Y + minPixels, Height = height };

    public static Rect SubVMax(this Rect rect, int height, int maxPixels) => rect with { Y = rect.YMax - height - maxPixels, Height = height };

    /// <summary>The range from the lower to the upper edge.</summary>
    public static Vector2 GetYRange(this Rect rect) => new(rect.YMin, rect.YMax);

    public static Rect ClipH(this Rect rect, float min, float max) => rect.Flip().ClipV(min, max).Flip();

    public static Rect ClipH(this Rect rect, float min, int maxPixel) => rect.Flip().ClipV(min, maxPixel).Flip();

    public static Rect ClipH(this Rect rect, int minPixel, float max) => rect.Flip().ClipV(minPixel, max).Flip();

    public static Rect ClipH(this Rect rect, int minPixel, int maxPixel) => rect.Flip().ClipV(minPixel, maxPixel).Flip();

    public static Rect SubH(this Rect rect, float min, int width) => rect.Flip().SubV(min, width).Flip();

    public static Rect SubH(this Rect rect, int width, float max) => rect.Flip().SubV(width, max).Flip();

    /// <summary>Returns a strip that begins at this distance from the left edge.</summary>
    public static Rect SubHMin(this Rect rect, int minPixels, int width) => rect.Flip().SubVMin(minPixels, width).Flip();

    /// <summary>Returns a strip that ends at this distance from the right edge.</summary>
    public static Rect SubHMax(this Rect rect, int width, int maxPixels) => rect.Flip().SubVMax(width, maxPixels).Flip();

    public static Vector2 GetXRange(this Rect rect) => new(rect.XMin, rect.XMax);

    public static Rect Inset(this Rect rect, float offsetX, float offsetY) => rect.Inset(new Vector4(offsetX, offsetY, offsetX, offsetY));

    public static Rect Inset(this Rect rect, Vector2 offset) => rect.Inset(offset.X, offset.Y);

    public static Rect Inset(this Rect rect, float offset) => rect.Inset(offset, offset);

    /// <param name="offset">The insets from the left, lower, right and upper edges.</param>
    public static Rect Inset(this Rect rect, Vector4 offset) =>
        new(rect.X + offset.X, rect.Y + offset.Y, rect.Width - (offset.X + offset.Z), rect.Height - (offset.Y + offset.W));

    /// <summary>Returns the smallest rectangle that contains all rectangles, or an empty one if there are none. Logs the first one.</summary>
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
