using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The carved board: a slab of warm wood and the hollows that stones lie in.</summary>
public static class BoardArt
{
    private const float Corner = 150;
    private const float Depth = 50;

    public static readonly Sprite Wood = new(PaintWood) { Bleed = 110 };
    public static readonly Sprite Hollow = new(static (canvas, area) => Painters.Hollow(canvas, area, Math.Min(area.Height / 2, 72), HollowColours.Wood)) { Bleed = 8 };

    private static void PaintWood(SKCanvas canvas, SKRect area)
    {
        using var shape = Painters.Rounded(area, Corner);
        Painters.Shadow(canvas, shape, Depth + 18, 30, 150);

        using (var side = Painters.Rounded(new(area.Left, area.Top + Depth, area.Right, area.Bottom + Depth), Corner))
            Painters.Fill(canvas, side, Painters.Vertical(area, new SKColor(0x8A, 0x4A, 0x1E), new SKColor(0x66, 0x30, 0x10)));

        Painters.Fill(canvas, shape, Painters.Vertical(area, new SKColor(0xF0, 0xB1, 0x6C), new SKColor(0xDC, 0x95, 0x51), new SKColor(0xC8, 0x79, 0x37)));
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        PaintGrain(canvas, area);
        canvas.Restore();
        Painters.Rim(canvas, area, Corner, 5, new(0xFF, 0xE4, 0xB8, 220), new(0xFF, 0xE4, 0xB8, 0));
    }

    // Long, slightly wavering lines of two strengths, as growth rings look when a board is cut along the trunk.
    private static void PaintGrain(SKCanvas canvas, SKRect area)
    {
        var random = new System.Random(11);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        for (var x = area.Left + 10; x < area.Right; x += 9 + 26 * random.NextSingle())
        {
            paint.StrokeWidth = 1.5f + 4 * random.NextSingle();
            paint.Color = new SKColor(0x8E, 0x4B, 0x18, (byte)(18 + 36 * random.NextSingle()));
            using var builder = new SKPathBuilder();
            var (phase, sway) = (random.NextSingle() * MathF.Tau, 2 + 7 * random.NextSingle());
            builder.MoveTo(x, area.Top);
            for (var y = area.Top; y <= area.Bottom + 20; y += 20)
                builder.LineTo(x + sway * MathF.Sin(phase + y / 260) + sway * .4f * MathF.Sin(phase + y / 90), y);
            using var line = builder.Detach();
            canvas.DrawPath(line, paint);
        }
    }
}
