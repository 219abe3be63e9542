using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// A painted thing of any size. The painter gets the area to fill, in canvas pixels with y downward; each size is
/// painted once at the screen's own resolution and kept as an image.
/// </summary>
public sealed class Sprite(Action<SKCanvas, SKRect> paint)
{
    /// <summary>How far shadows and glows reach beyond the area.</summary>
    public float Bleed { get; init; }

    /// <summary>How many pictures are painted and kept, of all sprites.</summary>
    public static int PaintedCount => SpriteCache.Count;

    /// <summary>For what covers its whole area, as a sky does: it is then copied and never mixed with what lies behind.</summary>
    public bool IsOpaque { get; init; }

    /// <summary>The size that the thing has when nobody gives it one.</summary>
    public Vector2 Size { get; init; }

    /// <summary>Nobody sees what covers less than a hundredth. The highest byte of a pixel tells how much it covers.</summary>
    private const uint FaintestColour = 3u << 24;

    /// <summary>Paints it as a part of another picture.</summary>
    public void PaintOn(SKCanvas canvas, SKRect area) => paint(canvas, area);

    /// <summary>
    /// A clear pixel around every image: the filter that moves or turns it then also smooths its edges, which costs half
    /// of what antialiasing would.
    /// </summary>
    internal int Rim => IsOpaque ? 0 : 1;

    /// <summary>The image that covers an area with all its shadows, and where it lies, y downward.</summary>
    internal SKImage Render(Rect area, float density, out SKRect place)
    {
        var (image, corner) = SpriteCache.Get(this, area.Size, density);
        var margin = Bleed + Rim / density;
        place = SKRect.Create(area.XMin - margin + corner.X / density, -area.YMax - margin + corner.Y / density, image.Width / density, image.Height / density);
        return image;
    }

    internal PaintedSprite Paint(int width, int height, Vector2 size, float density)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, IsOpaque ? SKAlphaType.Opaque : SKAlphaType.Premul));
        surface.Canvas.Translate(Rim, Rim);
        // Memory that nobody has written to is not really there yet: where a picture is clear, its first showing would pay.
        surface.Canvas.Clear();
        surface.Canvas.Scale(density);
        surface.Canvas.Translate(Bleed, Bleed);
        try
        {
            paint(surface.Canvas, SKRect.Create(size.X, size.Y));
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[Sprite] A picture cannot be painted");
            Resources.PaintMissing(surface.Canvas, SKRect.Create(size.X, size.Y));
        }
        return Trim(surface);
    }

    /// <summary>Whoever shows a picture pays for all of it, also where it is clear.</summary>
    private PaintedSprite Trim(SKSurface surface)
    {
        using var pixels = surface.PeekPixels();
        var width = pixels.Width;
        var height = pixels.Height;
        if (IsOpaque) return new(surface.Snapshot(), default);
        var colours = MemoryMarshal.Cast<byte, uint>(pixels.GetPixelSpan());
        var left = width;
        var top = height;
        var right = 0;
        var bottom = 0;
        for (var y = 0; y < height; y++)
        {
            var row = colours.Slice(y * pixels.RowBytes / sizeof(uint), width);
            var first = row.IndexOfAnyInRange(FaintestColour, uint.MaxValue);
            if (first < 0) continue;
            left = Math.Min(left, first);
            top = Math.Min(top, y);
            bottom = y + 1;
            right = Math.Max(right, row.LastIndexOfAnyInRange(FaintestColour, uint.MaxValue) + 1);
        }
        if (right == 0) return new(SKImage.Create(new(1, 1)), default);

        var ink = new SKRectI(Math.Max(0, left - Rim), Math.Max(0, top - Rim), Math.Min(width, right + Rim), Math.Min(height, bottom + Rim));
        return new(surface.Snapshot(ink), ink.Location);
    }
}

/// <summary>A painted sprite without the clear borders around it.</summary>
/// <param name="Corner">Where the image begins in the whole picture, in its own pixels.</param>
internal readonly record struct PaintedSprite(SKImage Image, SKPointI Corner);
