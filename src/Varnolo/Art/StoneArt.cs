using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The stones of every kind, and the shadow that each throws below itself.</summary>
public static class StoneArt
{
    public static readonly Sprite[] Glass = Paint(Painters.Stone, Palette.Stones);

    public static readonly Sprite[] Pearl = Paint(StonePainters.Pearl,
        [new(0xFE, 0xF9, 0xF2), new(0xEA, 0xAF, 0xB0), new(0xE9, 0xC4, 0x7C), new(0x91, 0xC5, 0xDF), new(0x7C, 0x72, 0xA8), new(0x45, 0x42, 0x5C)]);

    public static readonly Sprite[] Candy = Paint(StonePainters.Candy,
        [new(0xE8, 0x2F, 0x54), new(0x26, 0x7E, 0xF7), new(0xF5, 0xA6, 0x23), new(0x19, 0xB2, 0x7D), new(0x85, 0x2D, 0xBA)]);

    public static readonly Sprite[] Metal = Paint(StonePainters.Metal,
        [new(0xF2, 0xC2, 0x4A), new(0xD9, 0xDF, 0xE8), new(0xC7, 0x6B, 0x3C), new(0x6C, 0x8F, 0xB5), new(0x55, 0x55, 0x66)]);

    public static readonly Sprite[] Night = Paint(StonePainters.Night,
        [new(0xFF, 0xE0, 0x7A), new(0xA7, 0xEE, 0xFF), new(0xFF, 0x9C, 0xC0), new(0xB9, 0xFF, 0xC9), new(0xC2, 0xB7, 0xFF)]);

    public static readonly Sprite[] Pebble = Paint(StonePainters.Pebble,
        [new(0xEC, 0xDF, 0xC6), new(0xCD, 0x86, 0x53), new(0x92, 0xA9, 0x88), new(0x7D, 0x93, 0xAE), new(0x6B, 0x66, 0x72)]);

    public static readonly Sprite Shadow = new(static (canvas, area) =>
    {
        var radius = area.Width / 2;
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, radius * .28f);
        using var paint = new SKPaint { IsAntialias = true, Color = Palette.Night.WithAlpha(150), MaskFilter = blur };
        canvas.DrawCircle(area.MidX, area.MidY, radius * .94f, paint);
    }) { Bleed = 24 };

    private static Sprite[] Paint(Action<SKCanvas, SKPoint, float, SKColor> painter, SKColor[] colours) =>
        [.. colours.Select(colour => new Sprite((canvas, area) => painter(canvas, new(area.MidX, area.MidY), area.Width / 2, colour)) { Bleed = 2 })];
}
