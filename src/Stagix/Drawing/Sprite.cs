using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Art that can be painted at any size. The painter gets the area to fill, in canvas pixels with y pointing down. Each size
/// is painted once at the screen's resolution and cached as an image.
/// </summary>
public sealed class Sprite(Action<SKCanvas, SKRect> paint)
{
    /// <summary>How far shadows and glows reach beyond the area.</summary>
    public float Bleed { get; init; }

    /// <summary>The number of cached images of all sprites.</summary>
    public static int PaintedCount => SpriteCache.Count;

    /// <summary>Whether the sprite covers its whole area, such as a sky. It is then copied instead of being blended with what is behind it.</summary>
    public bool IsOpaque { get; init; }

    /// <summary>The size used if none is specified.</summary>
    public Vector2 Size { get; init; }

    /// <summary>The lowest visible colour value. Alpha is the highest byte of a pixel, and an alpha below 1 % can't be seen.</summary>
    private const uint FaintestColour = 3u << 24;

    /// <summary>Paints the sprite as a part of another picture.</summary>
    public void PaintOn(SKCanvas canvas, SKRect area) => paint(canvas, area);

    /// <summary>
    /// The width of the transparent border around every image. With it, the filter that moves or rotates the image also smooths its edges, at half the cost of
    /// antialiasing.
    /// </summary>
    internal int Rim => IsOpaque ? 0 : 1;

    /// <summary>Returns the image for an area, including its shadows, and the bounds of the image with y pointing down.</summary>
    internal SKImage Render(Rect area, float density, out SKRect bounds)
    {
        var (image, corner) = SpriteCache.Get(this, area.Size, density);
        var margin = Bleed + Rim / density;
        var untrimmedLeft = area.XMin - margin;
        var untrimmedTop = -area.YMax - margin;
        var left = untrimmedLeft + corner.X / density;
        var top = untrimmedTop + corner.Y / density;
        bounds = SKRect.Create(left, top, image.Width / density, image.Height / density);
        return image;
    }

    internal PaintedSprite Paint(int width, int height, Vector2 size, float density)
    {
        var alphaType = IsOpaque ? SKAlphaType.Opaque : SKAlphaType.Premul;
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, alphaType));
        surface.Canvas.Translate(Rim, Rim);
        // Write to all of the memory now, because the system only allocates it on the first write. Otherwise the first drawing would be slow.
        surface.Canvas.Clear();
        surface.Canvas.Scale(density);
        surface.Canvas.Translate(Bleed, Bleed);
        try
        {
            paint(surface.Canvas, SKRect.Create(size.X, size.Y));
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[Sprite] Could not paint a sprite");
            Resources.PaintMissing(surface.Canvas, SKRect.Create(size.X, size.Y));
        }
        return IsOpaque ? new PaintedSprite(surface.Snapshot(), Corner: default) : Trim(surface);
    }

    /// <summary>Removes transparent borders, because they cost as much to draw as visible pixels.</summary>
    private PaintedSprite Trim(SKSurface surface)
    {
        using var pixels = surface.PeekPixels();
        var visible = FindVisibleArea(pixels);
        if (visible.IsEmpty) return new PaintedSprite(SKImage.Create(new SKImageInfo(1, 1)), Corner: default);

        visible.Inflate(Rim, Rim);
        visible.Intersect(pixels.Rect);
        return new PaintedSprite(surface.Snapshot(visible), visible.Location);
    }

    private static SKRectI FindVisibleArea(SKPixmap pixels)
    {
        var colours = MemoryMarshal.Cast<byte, uint>(pixels.GetPixelSpan());
        var rowLength = pixels.RowBytes / sizeof(uint);
        var width = pixels.Width;
        var height = pixels.Height;
        var left = width;
        var top = height;
        var right = 0;
        var bottom = 0;
        for (var y = 0; y < height; y++)
        {
            var row = colours.Slice(y * rowLength, width);
            var first = row.IndexOfAnyInRange(FaintestColour, uint.MaxValue);
            if (first < 0) continue;
            var last = row.LastIndexOfAnyInRange(FaintestColour, uint.MaxValue);
            left = Math.Min(left, first);
            right = Math.Max(right, last + 1);
            top = Math.Min(top, y);
            bottom = y + 1;
        }
        return bottom == 0 ? SKRectI.Empty : new SKRectI(left, top, right, bottom);
    }
}

/// <summary>A painted sprite without the transparent borders around it.</summary>
/// <param name="Corner">The position of the image's upper left corner in the untrimmed image, in pixels.</param>
internal readonly record struct PaintedSprite(SKImage Image, SKPointI Corner);
