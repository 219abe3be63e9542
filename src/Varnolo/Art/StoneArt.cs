using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Glass stones, and the shadow that every stone throws below itself.</summary>
public static class StoneArt
{
    public static readonly Sprite[] Glass = Each(Painters.Stone, Palette.Stones);

    public static readonly Sprite Pearl = Stone(new(0xF4, 0xF0, 0xFA));

    public static readonly Sprite Shadow = new(static (canvas, area) =>
    {
        var radius = area.Width / 2;
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, radius * .28f);
        using var paint = new SKPaint { IsAntialias = true, Color = Palette.Night.WithAlpha(150), MaskFilter = blur };
        canvas.DrawCircle(area.MidX, area.MidY, radius * .94f, paint);
    }) { Bleed = 24 };

    public static Sprite Stone(SKColor colour) => Each(Painters.Stone, colour)[0];

    /// <summary>Stones of one material, one for each look it comes in.</summary>
    internal static Sprite[] Each<T>(Action<SKCanvas, SKPoint, float, T> paint, params T[] looks) =>
        [.. looks.Select(look => new Sprite((canvas, area) => paint(canvas, new(area.MidX, area.MidY), area.Width / 2, look)) { Bleed = 2 })];
}
