/*
 * Paints the whole wooden face: a vertical gradient, two layers of clouds stretched along the y
 * axis, and thin rings over them. The grain runs from top to bottom whatever the area's shape.
 * Fixed seeds make each repaint the same.
 */
using SkiaSharp;

namespace Varnolo.Art.Boards;

/// <summary>Warm wood, cut along the trunk and oiled.</summary>
internal static class WoodBoard
{
    private static readonly SKColor Ring = new(0x8E, 0x4B, 0x18);

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        using (var whole = Painters.Rounded(area, 0))
            Painters.Fill(canvas, whole, Painters.Vertical(area, new SKColor(0xF4, 0xB8, 0x73), new SKColor(0xDE, 0x97, 0x52), new SKColor(0xC6, 0x76, 0x35)));

        Painters.Clouds(canvas, area, new(120, 1800), new SKColor(0xB0, 0x62, 0x26), .5f, seed: 4);
        Painters.Clouds(canvas, area, new(14, 900), new SKColor(0x9A, 0x50, 0x1A), .3f, seed: 9);
        PaintRings(canvas, area);
    }

    // Long, slightly wavering lines of two strengths.
    private static void PaintRings(SKCanvas canvas, SKRect area)
    {
        var random = new System.Random(11);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        // Each round draws width, opacity, phase, sway and then the gap of 9 to 35 units. Changing
        // that order alters the whole pattern.
        for (var x = area.Left + 10; x < area.Right; x += 9 + 26 * random.NextSingle())
        {
            paint.StrokeWidth = 1.5f + 4 * random.NextSingle();
            paint.Color = Ring.WithAlpha((byte)(18 + 36 * random.NextSingle()));
            using var builder = new SKPathBuilder();
            var (phase, sway) = (random.NextSingle() * MathF.Tau, 2 + 7 * random.NextSingle());
            builder.MoveTo(x, area.Top);
            // The extra 20 units carry the line past the lower edge when the height isn't a
            // multiple of the step.
            for (var y = area.Top; y <= area.Bottom + 20; y += 20)
                builder.LineTo(x + sway * MathF.Sin(phase + y / 260) + sway * .4f * MathF.Sin(phase + y / 90), y);
            using var line = builder.Detach();
            canvas.DrawPath(line, paint);
        }
    }
}
