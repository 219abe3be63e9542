using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Light around objects. Most halos are white, so that each use can tint them.</summary>
public static class HaloArt
{
    private const float PitCorner = 72;

    /// <summary>A soft glow, round or oval.</summary>
    public static readonly Sprite Glow = new(static (canvas, area) =>
    {
        var radius = area.Width / 2;
        using var light = Painters.Round(
            new(area.MidX, area.MidY), radius, SKColors.White.WithAlpha(230), SKColors.White.WithAlpha(110), SKColors.White.WithAlpha(0));
        using var paint = Painters.Brush(light);
        canvas.Save();
        canvas.Scale(1, area.Height / area.Width, area.MidX, area.MidY);
        canvas.DrawCircle(area.MidX, area.MidY, radius, paint);
        canvas.Restore();
    });

    /// <summary>A ring that spreads where something lands.</summary>
    public static readonly Sprite Ripple = new(static (canvas, area) =>
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 2);
        using var paint = Painters.Pen(SKColors.White, width: 6, blur);
        canvas.DrawOval(SKRect.Inflate(area, -6, -6), paint);
    }) { Bleed = 4 };

    /// <summary>A shining edge around a pit or a store.</summary>
    public static readonly Sprite Edge = new(static (canvas, area) =>
    {
        var corner = Math.Min(area.Height / 2, PitCorner);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 9);
        using var halo = Painters.Pen(SKColors.White.WithAlpha(200), width: 16, blur);
        canvas.DrawRoundRect(area, corner, corner, halo);
        using var line = Painters.Pen(SKColors.White, width: 7);
        canvas.DrawRoundRect(area, corner, corner, line);
    }) { Bleed = 40 };

    /// <summary>The edge of a pit that should attract attention. It must be noticeable even at half its opacity.</summary>
    public static readonly Sprite Beacon = new(static (canvas, area) =>
    {
        var corner = Math.Min(area.Height / 2, PitCorner);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 12);
        using var halo = Painters.Pen(SKColors.White, width: 36, blur);
        canvas.DrawRoundRect(area, corner, corner, halo);
        using var line = Painters.Pen(SKColors.White, width: 14);
        canvas.DrawRoundRect(area, corner, corner, line);
        using var light = Painters.Brush(SKColors.White.WithAlpha(150));
        canvas.DrawRoundRect(SKRect.Inflate(area, -6, -6), corner - 6, corner - 6, light);
    }) { Bleed = 52 };

    /// <summary>Light that fills a pit.</summary>
    public static readonly Sprite Fill = new(static (canvas, area) =>
    {
        var corner = Math.Min(area.Height / 2, PitCorner);
        using var shape = Painters.Rounded(area, corner);
        Painters.Fill(canvas, shape, Painters.Vertical(area, SKColors.White.WithAlpha(120), SKColors.White.WithAlpha(220)));
    });

    /// <summary>
    /// The light behind a whole board. It's painted in its own colour, because tinting a picture of this size would take longer than painting it.
    /// </summary>
    public static Sprite Aura(SKColor colour) => new((canvas, area) =>
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 42);
        using var paint = Painters.Brush(colour.WithAlpha(210), blur);
        canvas.DrawRoundRect(SKRect.Inflate(area, 8, 8), 150, 150, paint);
    }) { Bleed = 140 };
}
