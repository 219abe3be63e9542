/*
 * Draws the patterns that a slab lays over its coloured face. Each public method matches the
 * Pattern delegate of BoardArt.Material, and BoardArt.Slab calls it with the canvas saved and
 * clipped to the face, so a pattern may paint past the edges. Random numbers come from fixed
 * seeds, so a board looks the same at every repaint; adding, removing or reordering a draw changes
 * everything drawn after it.
 */
using SkiaSharp;

namespace Varnolo.Art;

/// <summary>The patterns on the faces of boards: grain, veins and painting.</summary>
internal static class BoardPatterns
{
    // The points where the large veins enter the slab, as fractions of its size, with their direction and width.
    private static readonly (float X, float Y, float Degrees, float Width)[] GreatVeins =
    [
        (-.02f, .16f, 24, 9), (.66f, -.02f, 115, 6), (1.02f, .46f, 152, 9), (-.02f, .70f, 34, 8), (1.02f, .80f, 200, 5),
    ];

    /// <summary>Long, slightly wavy lines of varying strength along the board, like the growth rings in a plank.</summary>
    public static void Grain(SKCanvas canvas, SKRect area)
    {
        // The grain is written for an upright board. On a sideways one, local x runs up from the
        // bottom edge and local y from left to right, so the lines still follow the long side. The
        // canvas stays turned on return and relies on the caller's Restore.
        if (BoardArt.IsSideways(area))
        {
            canvas.Translate(area.Left, area.Bottom);
            canvas.RotateDegrees(-90);
            area = SKRect.Create(area.Height, area.Width);
        }
        Painters.Clouds(canvas, area, new(120, 1800), new SKColor(0xB0, 0x62, 0x26), strength: .5f, seed: 4);
        Painters.Clouds(canvas, area, new(14, 900), new SKColor(0x9A, 0x50, 0x1A), strength: .3f, seed: 9);

        var random = new System.Random(11);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        // The gap to the next line is drawn anew after each one, between 9 and 35 units, which
        // avoids an even stripe pattern.
        for (var x = area.Left + 10; x < area.Right; x += 9 + 26 * random.NextSingle())
        {
            paint.StrokeWidth = 1.5f + 4 * random.NextSingle();
            paint.Color = new SKColor(0x8E, 0x4B, 0x18, (byte)(18 + 36 * random.NextSingle()));
            using var builder = new SKPathBuilder();
            var phase = random.NextSingle() * MathF.Tau;
            var sway = 2 + 7 * random.NextSingle();
            builder.MoveTo(x, area.Top);
            // Running up to 20 units too far makes sure that the last segment crosses the lower
            // edge even if the height is no multiple of 20. The two waves together move a line by
            // at most 1.4 times its sway, so by less than 13 units.
            for (var y = area.Top; y <= area.Bottom + 20; y += 20)
                builder.LineTo(x + sway * MathF.Sin(phase + y / 260) + sway * .4f * MathF.Sin(phase + y / 90), y);
            using var line = builder.Detach();
            canvas.DrawPath(line, paint);
        }
    }

    /// <summary>Pale veins that wander, branch and thin out, over soft clouds in the stone.</summary>
    public static void Veins(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(420, 520), new SKColor(0x6E, 0x78, 0xD0), strength: .7f, seed: 3);
        Painters.Clouds(canvas, area, new(200, 260), new SKColor(0x10, 0x0E, 0x2A), strength: .6f, seed: 8);

        var random = new System.Random(21);
        // All veins share one random sequence, so changing one entry also reshapes the later ones.
        // An x of -.02 starts a vein 20 units outside a slab 1000 wide, which hides its blunt
        // beginning. Angles grow clockwise from the right: 90 degrees points down.
        foreach (var (x, y, degrees, width) in GreatVeins)
            Vein(canvas, random, new(area.Left + x * area.Width, area.Top + y * area.Height), degrees * MathF.PI / 180, width, 80);
    }

    /// <summary>Small hand-painted flowers and leaves, with a band around the edge.</summary>
    public static void PaintedFlowers(SKCanvas canvas, SKRect area)
    {
        // The stroke is centred on the edge and the slab's clip removes its outer half, so a band
        // of 20 units remains.
        using var paint = Painters.Pen(new SKColor(0x8E, 0xDC, 0xCB), width: 40);
        canvas.DrawRoundRect(area, BoardArt.Corner, BoardArt.Corner, paint);
        paint.Style = SKPaintStyle.Fill;

        var random = new System.Random(4);
        // Between the pits, as fractions of the board's height
        float[] heights = [.22f, .338f, .455f, .572f, .688f, .804f];
        for (var i = 0; i < heights.Length; i++)
        {
            var place = BoardArt.GetPlace(area, .5f, heights[i]);
            // Flowers take the even places with stone colours 1, 3 and 5, and leaves the odd ones.
            // Only flowers draw a random number, for a turn below 60 degrees, after which six
            // petals would repeat.
            if (i % 2 == 0) Flower(canvas, place, 21, Palette.Stones[(i + 1) % 6], random.NextSingle() * 60);
            else Leaves(canvas, place, 25);
        }
    }

    /// <summary>
    /// Walks along a bending path, collects the points on both sides of it and fills the outline
    /// between them. Branches are painted during the walk, so they lie below their parent.
    /// </summary>
    private static void Vein(SKCanvas canvas, System.Random random, SKPoint position, float angle, float width, int steps)
    {
        const float step = 12;
        var colour = new SKColor(0xC8, 0xD0, 0xFF);
        var left = new List<SKPoint>();
        var right = new List<SKPoint>();
        var bendPhase = random.NextSingle() * MathF.Tau;
        var swellPhase = random.NextSingle() * MathF.Tau;
        for (var i = 0; i < steps; i++)
        {
            var longBend = .55f * MathF.Sin(bendPhase + i * .23f);
            var shortBend = .35f * MathF.Sin(bendPhase * 2 + i * .61f);
            var jitter = .3f * (random.NextSingle() - .5f);
            var heading = angle + longBend + shortBend + jitter;
            // Thinning falls from 1 to nearly 0 while swelling moves between .2 and 1. Halfway
            // along a vein of width 9, the half width is therefore between .45 and 2.25.
            var thinning = 1 - i / (float)steps;
            var swelling = .6f + .4f * MathF.Sin(swellPhase + i * .5f);
            var halfWidth = width * thinning * swelling / 2;
            var offset = new SKPoint(-MathF.Sin(heading) * halfWidth, MathF.Cos(heading) * halfWidth);
            left.Add(position + offset);
            right.Add(position - offset);
            position += new SKPoint(MathF.Cos(heading) * step, MathF.Sin(heading) * step);
            // Wide veins branch at regular distances, to a random side.
            var branches = width > 4 && i % 17 == 11;
            if (!branches) continue;
            var turn = random.Next(2) == 0 ? .8f : -.8f;
            // This ends because branches get narrower: a vein of width 9 with 80 steps branches
            // after steps 11, 28, 45, 62 and 79, each time with width 3.6 and 26 steps, and 3.6 is
            // too narrow to branch again.
            Vein(canvas, random, position, heading + turn, width * .4f, steps / 3);
        }
        // The outline goes forward on one side and must come back on the other. Without reversing,
        // it would cross itself.
        right.Reverse();

        using var ribbon = Shapes.Polygon([.. left, .. right]);
        // The ribbon is painted twice, first blurred as a glow and then sharp on top, so the mask
        // filter has to be removed in between.
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, width * 1.6f);
        using var paint = Painters.Brush(colour.WithAlpha(190), blur);
        canvas.DrawPath(ribbon, paint);
        paint.MaskFilter = null;
        paint.Color = colour.WithAlpha(130);
        canvas.DrawPath(ribbon, paint);
    }

    private static void Flower(SKCanvas canvas, SKPoint centre, float size, SKColor colour, float turn)
    {
        using var paint = Painters.Brush(colour);
        for (var petal = 0; petal < 6; petal++)
        {
            canvas.Save();
            // Turning about the flower's centre places the petals, and restoring each time keeps
            // the turns from adding up. Petals reach from .16 to 1.28 of the size, so the disc of
            // .38 covers their inner ends.
            canvas.RotateDegrees(turn + petal * 60, centre.X, centre.Y);
            canvas.DrawOval(centre.X, centre.Y - size * .72f, size * .42f, size * .56f, paint);
            canvas.Restore();
        }
        paint.Color = Palette.Sun;
        canvas.DrawCircle(centre, size * .38f, paint);
    }

    private static void Leaves(SKCanvas canvas, SKPoint centre, float size)
    {
        using var paint = Painters.Brush(Palette.Go.Toward(Palette.Night, .12f));
        foreach (var turn in new[] { -52f, 0, 52 })
        {
            canvas.Save();
            // The pivot lies below the leaves' lower tips, so the three spread like a fan from a
            // common point.
            canvas.RotateDegrees(turn, centre.X, centre.Y + size * .6f);
            canvas.DrawOval(centre.X, centre.Y - size * .2f, size * .2f, size * .62f, paint);
            canvas.Restore();
        }
    }
}
