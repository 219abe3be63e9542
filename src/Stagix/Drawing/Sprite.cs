using System.Numerics;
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

    /// <summary>The size that the thing has when nobody gives it one.</summary>
    public Vector2 Size { get; init; }

    /// <summary>Paints it as a part of another picture.</summary>
    public void PaintOn(SKCanvas canvas, SKRect area) => paint(canvas, area);

    /// <summary>
    /// A clear pixel around every image: the filter that moves or turns it then also smooths its edges, which costs half
    /// of what antialiasing would.
    /// </summary>
    internal const int Rim = 1;

    /// <summary>The image that covers an area with all its shadows, and where it lies, y downward.</summary>
    internal SKImage Render(Rect area, float density, out SKRect place)
    {
        var image = SpriteCache.Get(this, area.Size, density);
        var margin = Bleed + Rim / density;
        place = SKRect.Create(area.XMin - margin, -area.YMax - margin, image.Width / density, image.Height / density);
        return image;
    }

    internal SKImage Paint(int width, int height, Vector2 size, float density)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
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
        return surface.Snapshot();
    }
}
