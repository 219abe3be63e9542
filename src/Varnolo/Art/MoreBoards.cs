using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>More boards, of the same stuff as those of the match.</summary>
public static class MoreBoards
{
    public static readonly BoardLook Rose = Make("Rose", new(0xFF, 0xD3, 0xDC), new(0xE8, 0x8F, 0xAE), new(0x9C, 0x3F, 0x6C), BoardPatterns.Veins);
    public static readonly BoardLook Lagoon = Make("Lagoon", new(0x6F, 0xE3, 0xE0), new(0x1F, 0x9F, 0xB8), new(0x10, 0x50, 0x7E), Waves);
    public static readonly BoardLook Ice = Make("Ice", new(0xEA, 0xF8, 0xFF), new(0x9F, 0xD4, 0xF2), new(0x4A, 0x7F, 0xB8), BoardPatterns.Veins);
    public static readonly BoardLook Ember = Make("Ember", new(0x6A, 0x3A, 0x44), new(0x38, 0x1E, 0x2C), new(0xE0, 0x5A, 0x20), BoardPatterns.Veins);
    public static readonly BoardLook Royal = Make("Royal", new(0xFF, 0xE0, 0x8A), new(0xF0, 0xA4, 0x2C), new(0x9A, 0x50, 0x10), Stars);

    private static BoardLook Make(string id, SKColor light, SKColor dark, SKColor side, Action<SKCanvas, SKRect> pattern) => new(id,
        BoardArt.Slab(new([light, light.Toward(dark, .5f), dark], [side, side.Shaded(.5f)], SKColors.White, pattern)),
        BoardArt.Pit(new(side.Shaded(.7f), side, side.Shaded(1).WithAlpha(190), light)));

    private static void Waves(SKCanvas canvas, SKRect area)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 9, Color = SKColors.White.WithAlpha(70) };
        for (var y = area.Top + 30; y < area.Bottom; y += 56)
        {
            using var builder = new SKPathBuilder();
            builder.MoveTo(area.Left - 40, y);
            for (var x = area.Left - 40; x < area.Right; x += 80) builder.QuadTo(x + 40, y + 44, x + 80, y);
            using var wave = builder.Detach();
            canvas.DrawPath(wave, paint);
        }
    }

    private static void Stars(SKCanvas canvas, SKRect area)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White.WithAlpha(110) };
        for (var row = 0; row * 90 < area.Height; row++)
            for (var x = area.Left + row % 2 * 60; x < area.Right; x += 120)
            {
                using var star = Painters.Star(new(x, area.Top + 40 + row * 90), 20, 5, .5f);
                canvas.DrawPath(star, paint);
            }
    }
}
