/*
 * Paints a gold finish over what is already on the canvas: translucent bands of light, two
 * engraved frames, laurel branches and a jewel. Paint runs these steps in order and turns the
 * branches to follow the longer side of the board. Framed is separate and wraps the sprite of a
 * pit in a dark setting.
 */
using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Polished gold with bands of light and engravings.</summary>
internal static class GoldArt
{
    private static readonly SKColor Deep = new(0x8E, 0x4C, 0x0C), Bright = new(0xFF, 0xF8, 0xD0);

    /// <summary>
    /// One position for each colour of the sheen in Paint. Both lists need the same length, here 8,
    /// or the gradient can't be created.
    /// </summary>
    private static readonly float[] SheenPositions = [0, .18f, .3f, .42f, .6f, .72f, .8f, 1];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        var isSideways = BoardArt.IsSideways(area);
        // The shorter side sets the size of the bands. Mirror mode then repeats them back and
        // forth along the longer side.
        var width = Math.Min(area.Width, area.Height);
        using (var sheen = SKShader.CreateLinearGradient(new(area.Left, area.Top), new(area.Left + width, area.Top + width * 1.3f),
            [
                Deep.WithAlpha(90), Bright.WithAlpha(190), Bright.WithAlpha(0), Deep.WithAlpha(120),
                Bright.WithAlpha(20), Bright.WithAlpha(230), Bright.WithAlpha(0), Deep.WithAlpha(90),
            ],
            SheenPositions, SKShaderTileMode.Mirror))
        using (var paint = new SKPaint { Shader = sheen })
            canvas.DrawRect(area, paint);
        using var builder = new SKPathBuilder();
        // The counters on a sideways board are closer to its edge.
        foreach (var inset in (ReadOnlySpan<float>)(isSideways ? [19, 33] : [26, 42]))
            builder.AddRoundRect(SKRect.Inflate(area, -inset, -inset), BoardArt.Corner - inset, BoardArt.Corner - inset, SKPathDirection.Clockwise);
        using (var frame = builder.Detach()) Engrave(canvas, frame);

        // A laurel branch grows from each end towards the jewel, which is between the two middle rows of pits.
        Vector2 jewel = BoardArt.GetPlace(area, .5f, BoardArt.PitMiddle);
        var (along, across) = isSideways ? (Vector2.UnitX, Vector2.UnitY) : (Vector2.UnitY, Vector2.UnitX);
        var branchLength = Math.Max(area.Width, area.Height) * .36f;
        // Each step adds four leaves, one on each side of both branches. With a longer side of
        // 1000, the limit is 360, so the distances run from 62 to 341 and give 40 leaves.
        for (var distance = 62f; distance < branchLength; distance += 31)
            foreach (var direction in (ReadOnlySpan<int>)[-1, 1])
                foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                    PaintLeaf(canvas, jewel + direction * distance * along, side * across, direction * along);
        Jewel(canvas, jewel, 27, Palette.Stones[1]);
    }

    /// <summary>A pit in a dark setting, because golden highlights around it wouldn't be visible on gold.</summary>
    public static Sprite Framed(Sprite pit) => new((canvas, area) =>
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 2.5f);
        using var paint = Painters.Brush(Deep.Shaded(.4f).WithAlpha(235), blur);
        var setting = SKRect.Inflate(area, 9, 9);
        // The setting's corner grows with its 9 unit margin, but it can't exceed half the height,
        // at which the ends are fully round.
        var corner = Math.Min(setting.Height / 2, BoardArt.PitCorner + 9);
        canvas.DrawRoundRect(setting, corner, corner, paint);
        pit.PaintOn(canvas, area);
    }) { Bleed = 20 };

    /// <param name="side">The direction from the branch to the leaf.</param>
    /// <param name="back">The direction from the jewel to the start of the branch.</param>
    private static void PaintLeaf(SKCanvas canvas, Vector2 position, Vector2 side, Vector2 back)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(position);
        // The tip lies 31 to the side and 26 towards the jewel, as back points away from it. A
        // leaf that starts 62 below the jewel ends 36 below it.
        builder.QuadTo(position + 30 * side + 6 * back, position + 31 * side - 26 * back);
        builder.QuadTo(position + 6 * side - 24 * back, position);
        builder.Close();
        using var leaf = builder.Detach();
        canvas.Save();
        canvas.Translate(0, 4);
        using (var shade = Painters.Brush(Deep.WithAlpha(200))) canvas.DrawPath(leaf, shade);
        canvas.Restore();
        Painters.Fill(canvas, leaf, Painters.Vertical(leaf.Bounds, Bright, new(0xFF, 0xD0, 0x58), new(0xD8, 0x8E, 0x20)));
    }

    private static void Engrave(SKCanvas canvas, SKPath lines)
    {
        using var paint = new SKPaint
        {
            IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeWidth = 6, Color = Bright.WithAlpha(210),
        };
        canvas.Save();
        // The bright copy lies 3 lower and is painted first, so it shows as light on the lower rim
        // of each dark groove.
        canvas.Translate(0, 3);
        canvas.DrawPath(lines, paint);
        canvas.Restore();
        paint.Color = Deep.WithAlpha(220);
        canvas.DrawPath(lines, paint);
    }

    private static void Jewel(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        using var paint = Painters.Brush(Deep);
        // The dark disc is 2 larger and 2 lower than the bright ring, so it shows 4 units at the
        // bottom and nothing at the top.
        canvas.DrawCircle(centre.X, centre.Y + 2, radius + 7, paint);
        paint.Color = Bright;
        canvas.DrawCircle(centre.X, centre.Y, radius + 5, paint);
        Painters.Stone(canvas, centre, radius, colour);
    }
}
