/*
 * Paints a pale, clouded surface with golden cracks. Paint splits the area into pieces, collects
 * their edges through Crack in one path and strokes that path three times: as a shadow, as gold
 * and as a narrow highlight. The fixed seeds repeat the pattern for the same area, as long as the
 * order of the random calls stays the same.
 */
using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Cracks that were repaired with gold.</summary>
internal static class GoldSeams
{
    private static readonly SKColor[] Gold = [new(0xFF, 0xF2, 0xB8), new(0xF2, 0xB8, 0x3C), new(0xC8, 0x82, 0x1C)];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(420, 380), new SKColor(0xFF, 0xFF, 0xFF), strength: .5f, seed: 6);
        Painters.Clouds(canvas, area, new(300, 500), new SKColor(0xD8, 0x6A, 0x9A), strength: .28f, seed: 14);

        using var builder = new SKPathBuilder();
        var random = new System.Random(17);
        // The remainder joins the last corner to the first: with 5 corners, index 4 leads back to
        // 0.
        foreach (var piece in Plates.Split(area, 330, seed: 23))
            for (var i = 0; i < piece.Length; i++) Crack(builder, random, piece[i], piece[(i + 1) % piece.Length]);
        using var seams = builder.Detach();

        using var shadow = CreatePen(new(0x8C, 0x2C, 0x50, 110), width: 13);
        // Each shift is undone by its opposite after drawing, so the caller's canvas ends up where
        // it was.
        canvas.Translate(0, 4);
        canvas.DrawPath(seams, shadow);
        canvas.Translate(0, -4);

        using var sheen = SKShader.CreateLinearGradient(new(area.Left, area.Top), new(area.Left + 130, area.Top + 170), Gold, SKShaderTileMode.Mirror);
        using var gold = CreatePen(SKColors.White, width: 10);
        // The shader supplies the colours. The pen is opaque white so that its alpha doesn't
        // weaken them.
        gold.Shader = sheen;
        canvas.DrawPath(seams, gold);

        using var highlight = CreatePen(SKColors.White.WithAlpha(190), width: 2.5f);
        canvas.Translate(-1, -2);
        canvas.DrawPath(seams, highlight);
        canvas.Translate(1, 2);
    }

    private static SKPaint CreatePen(SKColor colour, float width)
    {
        var pen = Painters.Pen(colour, width);
        pen.StrokeCap = SKStrokeCap.Round;
        pen.StrokeJoin = SKStrokeJoin.Round;
        return pen;
    }

    /// <summary>
    /// Adds the crack between two pieces. Both pieces have this edge, in opposite directions, so one direction is ignored.
    /// </summary>
    private static void Crack(SKPathBuilder builder, System.Random random, SKPoint from, SKPoint to)
    {
        if (from.X > to.X || from.X == to.X && from.Y > to.Y) return;
        // An edge of 200 gets 3 steps and so two bends. Below 120, it stays straight.
        var steps = Math.Max(1, (int)(SKPoint.Distance(from, to) / 60));
        var vector = to - from;
        builder.MoveTo(from);
        for (var i = 1; i < steps; i++)
        {
            var progress = i / (float)steps;
            // The offset is at most 7% of the edge's length and applies at a right angle to it, so
            // up to 14 units on an edge of 200. The ends aren't moved, so that cracks still meet
            // at the corners.
            var offset = (random.NextSingle() - .5f) * .14f;
            builder.LineTo(from.X + vector.X * progress - vector.Y * offset, from.Y + vector.Y * progress + vector.X * offset);
        }
        builder.LineTo(to);
    }
}
