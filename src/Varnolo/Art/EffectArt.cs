using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The small pieces that effects are thrown together from. They are white; the effect gives them their colours.</summary>
public static class EffectArt
{
    /// <summary>A star with four long points.</summary>
    public static readonly Sprite Spark = new(static (canvas, area) =>
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(area.MidX, area.Top);
        builder.QuadTo(area.MidX, area.MidY, area.Right, area.MidY);
        builder.QuadTo(area.MidX, area.MidY, area.MidX, area.Bottom);
        builder.QuadTo(area.MidX, area.MidY, area.Left, area.MidY);
        builder.QuadTo(area.MidX, area.MidY, area.MidX, area.Top);
        builder.Close();
        using var shape = builder.Detach();
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.DrawPath(shape, paint);
        using var light = Painters.Round(new(area.MidX, area.MidY), area.Width * .32f, SKColors.White, SKColors.White.WithAlpha(0));
        paint.Shader = light;
        canvas.DrawCircle(area.MidX, area.MidY, area.Width * .32f, paint);
    });

    /// <summary>Something soft: smoke, a flame, a puff of dust.</summary>
    public static readonly Sprite Puff = new(static (canvas, area) =>
    {
        using var shader = Painters.Round(new(area.MidX, area.MidY), area.Width / 2, SKColors.White, SKColors.White.WithAlpha(170), SKColors.White.WithAlpha(0));
        using var paint = new SKPaint { IsAntialias = true, Shader = shader };
        canvas.DrawOval(area, paint);
    });

    /// <summary>A piece of coloured paper.</summary>
    public static readonly Sprite Paper = new(static (canvas, area) =>
    {
        using var light = Painters.Vertical(area, SKColors.White, new SKColor(0xD0, 0xD0, 0xD8));
        using var paint = new SKPaint { IsAntialias = true, Shader = light };
        canvas.DrawRoundRect(area, area.Width * .18f, area.Width * .18f, paint);
    });

    /// <summary>A curved arrow for things that change places.</summary>
    public static readonly Sprite Swirl = new(static (canvas, area) =>
    {
        const float width = .11f;
        var ring = SKRect.Inflate(area, -area.Width * .16f, -area.Height * .16f);
        using var fade = SKShader.CreateSweepGradient(new(area.MidX, area.MidY), [SKColors.White.WithAlpha(0), SKColors.White], [0, .44f]);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = area.Width * width, Shader = fade };
        using var arc = new SKPathBuilder();
        arc.AddArc(ring, 4, 156);
        using var line = arc.Detach();
        canvas.DrawPath(line, paint);

        // The head sits where the arc ends, a little before its half turn.
        var tip = new SKPoint(ring.Left + ring.Width * .03f, ring.MidY - ring.Height * .06f);
        using var head = new SKPathBuilder();
        head.MoveTo(tip + new SKPoint(area.Width * .01f, -area.Height * .11f));
        head.LineTo(tip + new SKPoint(-area.Width * .14f, area.Height * .13f));
        head.LineTo(tip + new SKPoint(area.Width * .17f, area.Height * .11f));
        head.Close();
        using var shape = head.Detach();
        using var fill = new SKPaint { IsAntialias = true, Color = SKColors.White, PathEffect = SKPathEffect.CreateCorner(area.Width * .03f) };
        canvas.DrawPath(shape, fill);
    });
}
