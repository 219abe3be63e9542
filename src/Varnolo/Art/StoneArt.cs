using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Glass stones, and the shadow that each throws below itself.</summary>
public static class StoneArt
{
    public static readonly Sprite[] Glass = [.. Palette.Stones.Select(Stone)];

    public static readonly Sprite Pearl = Stone(new(0xF4, 0xF0, 0xFA));

    public static readonly Sprite Shadow = new(static (canvas, area) =>
    {
        var radius = area.Width / 2;
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, radius * .28f);
        using var paint = new SKPaint { IsAntialias = true, Color = Palette.Night.WithAlpha(150), MaskFilter = blur };
        canvas.DrawCircle(area.MidX, area.MidY, radius * .94f, paint);
    }) { Bleed = 24 };

    public static Sprite Stone(SKColor colour) =>
        new((canvas, area) => Painters.Stone(canvas, new(area.MidX, area.MidY), area.Width / 2, colour)) { Bleed = 2 };
}
