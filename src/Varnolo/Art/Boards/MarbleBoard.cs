/*
 * Paints the whole marble face: a dark vertical gradient, two layers of clouds, and veins on top.
 * Paint starts the great veins, and PaintVein calls itself for their branches, with one seeded
 * random sequence passed through all of them. The picture is thus repeatable, but depends on the
 * order of every draw. The face is a plain rectangle and veins may leave it, so rounding the
 * corners is up to the caller's clip.
 */
using SkiaSharp;

namespace Varnolo.Art.Boards;

/// <summary>Night marble: dark, polished, with pale veins that branch and fade.</summary>
internal static class MarbleBoard
{
    private const float Step = 12;

    private static readonly SKColor Vein = new(0xC8, 0xD0, 0xFF);

    // Where the great veins enter, as shares of the slab, in which direction they run, and how wide.
    private static readonly (float X, float Y, float Degrees, float Width)[] Veins =
    [
        (-.02f, .16f, 24, 9), (.66f, -.02f, 115, 6), (1.02f, .46f, 152, 9), (-.02f, .70f, 34, 8), (1.02f, .80f, 200, 5),
    ];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        using (var whole = Painters.Rounded(area, 0))
            Painters.Fill(canvas, whole, Painters.Vertical(area, new SKColor(0x40, 0x41, 0x7C), new SKColor(0x2A, 0x29, 0x5A), new SKColor(0x1B, 0x19, 0x40)));
        Painters.Clouds(canvas, area, new(420, 520), new SKColor(0x6E, 0x78, 0xD0), .7f, seed: 3);
        Painters.Clouds(canvas, area, new(200, 260), new SKColor(0x10, 0x0E, 0x2A), .6f, seed: 8);

        var random = new System.Random(21);
        foreach (var (x, y, degrees, width) in Veins)
            PaintVein(canvas, random, new(area.Left + x * area.Width, area.Top + y * area.Height), degrees * MathF.PI / 180, width, 80);
    }

    private static void PaintVein(SKCanvas canvas, System.Random random, SKPoint at, float angle, float width, int steps)
    {
        var (left, right) = (new List<SKPoint>(), new List<SKPoint>());
        var (bend, swell) = (random.NextSingle() * MathF.Tau, random.NextSingle() * MathF.Tau);
        for (var i = 0; i < steps; i++)
        {
            // Two sine waves bend the path smoothly and the random part roughens it by up to .15
            // radians. They are added to the starting angle, not to the last heading, so the vein
            // keeps its general direction.
            var heading = angle + .55f * MathF.Sin(bend + i * .23f) + .35f * MathF.Sin(bend * 2 + i * .61f) + .3f * (random.NextSingle() - .5f);
            var half = width * (1 - i / (float)steps) * (.6f + .4f * MathF.Sin(swell + i * .5f)) / 2;
            var aside = new SKPoint(-MathF.Sin(heading) * half, MathF.Cos(heading) * half);
            left.Add(at + aside);
            right.Add(at - aside);
            at += new SKPoint(MathF.Cos(heading) * Step, MathF.Sin(heading) * Step);
            // Only veins wider than 4 branch. A branch has .4 of the width, so even the widest
            // here, 9, yields 3.6 and the recursion stops after one level.
            if (width > 4 && i % 17 == 11)
                PaintVein(canvas, random, at, heading + (random.Next(2) == 0 ? .8f : -.8f), width * .4f, steps / 3);
        }
        // Reversing one side lets the closed polygon run up one edge and back along the other.
        right.Reverse();

        using var builder = new SKPathBuilder();
        builder.AddPoly([.. left, .. right], true);
        using var ribbon = builder.Detach();
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, width * 1.6f);
        using var paint = new SKPaint { IsAntialias = true, Color = Vein.WithAlpha(190), MaskFilter = blur };
        canvas.DrawPath(ribbon, paint);
        paint.MaskFilter = null;
        paint.Color = Vein.WithAlpha(130);
        canvas.DrawPath(ribbon, paint);
    }
}
