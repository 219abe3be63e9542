using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Toy-like objects, cut from a few flat shapes. A single light from above gives them depth.</summary>
static class Toy
{
    /// <param name="paint">Paints the object on a canvas of the given width and height, which is scaled to the picture's area.</param>
    public static Sprite Of(float width, float height, Action<SKCanvas> paint, byte light = 70, byte shade = 130, float shadow = 10) => new((canvas, area) =>
    {
        using var dropShadow = SKImageFilter.CreateDropShadow(0, shadow, shadow * .8f, shadow * .8f, Palette.Night.WithAlpha(120));
        using var layer = new SKPaint { ImageFilter = shadow > 0 ? dropShadow : null };
        canvas.SaveLayer(layer);
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / width, area.Height / height);
        paint(canvas);
        using var lightShader = Painters.Vertical(
            new(0, 0, width, height), SKColors.White.WithAlpha(light), SKColors.White.WithAlpha(0), Palette.Night.WithAlpha(0), Palette.Night.WithAlpha(shade));
        using var lightPaint = new SKPaint { Shader = lightShader, BlendMode = SKBlendMode.SrcATop };
        // Parts of the object may extend beyond its canvas.
        canvas.DrawRect(-width, -height, width * 3, height * 3, lightPaint);
        canvas.Restore();
    }) { Bleed = 48 };

    /// <param name="shape">SVG path data.</param>
    /// <param name="rounding">The radius of the corners.</param>
    public static void Fill(this SKCanvas canvas, SKColor colour, string shape, float rounding = 0)
    {
        using var path = SKPath.ParseSvgPathData(shape);
        using var roundCorners = rounding > 0 ? SKPathEffect.CreateCorner(rounding) : null;
        using var paint = new SKPaint { IsAntialias = true, Color = colour, PathEffect = roundCorners };
        canvas.DrawPath(path, paint);
    }

    /// <summary>Paints lines with round ends.</summary>
    /// <param name="lines">SVG path data.</param>
    public static void Stroke(this SKCanvas canvas, SKColor colour, string lines, float width)
    {
        using var path = SKPath.ParseSvgPathData(lines);
        using var paint = new SKPaint
        {
            IsAntialias = true, Color = colour, Style = SKPaintStyle.Stroke, StrokeWidth = width, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
        };
        canvas.DrawPath(path, paint);
    }

    public static void Dot(this SKCanvas canvas, SKColor colour, float x, float y, float width, float height)
    {
        using var paint = Painters.Brush(colour);
        canvas.DrawOval(x, y, width, height, paint);
    }

    /// <summary>Paints the glow around a lamp.</summary>
    public static void Glow(this SKCanvas canvas, SKColor colour, float x, float y, float radius)
    {
        using var light = Painters.Round(new(x, y), radius, colour, Faded(.56f), Faded(.25f), Faded(.06f), Faded(0));
        using var paint = Painters.Brush(light);
        canvas.DrawCircle(x, y, radius, paint);

        SKColor Faded(float strength) => colour.WithAlpha((byte)(colour.Alpha * strength));
    }
}
