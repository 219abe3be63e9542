/*
 * Paints a piggy bank in its states from whole to broken, and the hammer that goes with it, all in
 * coordinates of a 100 × 100 square. PaintPig draws every pig: the whole one, the cracked one, and
 * the pieces, which are the cracked pig seen through different clips. A change there therefore
 * shows in all of them, and the pieces still fit together.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The piggy bank that collects gems until the player breaks it.</summary>
public static class PiggyArt
{
    private static readonly SKColor Skin = new(0xFF, 0x8F, 0xB8);

    public static readonly Sprite Pig = Shapes.Square(100, static canvas => PaintPig(canvas, isHurt: false));

    /// <summary>The pig after the first blow, with a crack and a worried look.</summary>
    public static readonly Sprite Cracked = Shapes.Square(100, static canvas => PaintPig(canvas, isHurt: true));

    /// <summary>The pieces after a blow from above. Together they form the whole pig.</summary>
    public static readonly Sprite[] Pieces = [.. ((string[])
    [
        "M50 45 42 30 46 18 40 0V-40H-40V50L20 48 34 52Z", "M50 45 42 30 46 18 40 0V-40H140V40L80 44 66 38Z",
        "M50 45 66 38 80 44 140 40V140H60L62 80 54 66Z", "M50 45 54 66 62 80 60 140H-40V50L20 48 34 52Z",
    ]).Select(static pieceOutline => Shapes.Square(100, canvas =>
    {
        // All outlines meet at (50, 45), and each broken edge appears in two of them, so move its
        // points in both or a gap or an overlap appears. The outer corners at -40 and 140 lie far
        // outside the square, so that only the broken edges cut the pig.
        using var piece = SKPath.ParseSvgPathData(pieceOutline);
        canvas.ClipPath(piece, antialias: true);
        PaintPig(canvas, isHurt: true);
    }))];

    /// <summary>A hammer whose handle ends at the lower edge, where it's held.</summary>
    public static readonly Sprite Hammer = Shapes.Square(100, static canvas =>
    {
        using var handle = SKPath.ParseSvgPathData("M44 30H56L58 96A4 4 0 0 1 54 100H46A4 4 0 0 1 42 96Z");
        using var head = SKPath.ParseSvgPathData("M14 6H24Q28 6 28 10H72Q72 6 76 6H86Q90 6 90 10V36Q90 40 86 40H76Q72 40 72 36H28Q28 40 24 40H14Q10 40 10 36V10Q10 6 14 6Z");
        // The handle comes first because the head has to cover its upper end: the handle starts at
        // y = 30, and the middle of the head reaches down to 36.
        Solid(canvas, handle, new(0xC9, 0x86, 0x4A), new(0, 30, 100, 100));
        Solid(canvas, head, Palette.Sun, new(0, 6, 100, 40));

        // Only the top and bottom of the area matter. They set where the gradient starts and ends.
        static void Solid(SKCanvas canvas, SKPath shape, SKColor colour, SKRect area)
        {
            Shapes.Edge(canvas, shape, colour, width: 5);
            using var face = Painters.Vertical(area, colour.Toward(SKColors.White, .4f), colour, colour.Shaded(.16f));
            using var paint = Painters.Brush(face);
            canvas.DrawPath(shape, paint);
        }
    });

    private static void PaintPig(SKCanvas canvas, bool isHurt)
    {
        // Legs and ears
        using var outline = SKPath.ParseSvgPathData("M27 66H42V84A6 6 0 0 1 36 90H33A6 6 0 0 1 27 84ZM58 66H73V84A6 6 0 0 1 67 90H64A6 6 0 0 1 58 84ZM24 36L22 13Q34 14 42 26ZM76 36L78 13Q66 14 58 26Z");
        using var body = SKPath.ParseSvgPathData("M10 52A40 32 0 1 1 90 52A40 32 0 1 1 10 52Z");
        // Legs, ears and body become one shape before the edge is painted, so that no edge runs
        // between them.
        using var whole = outline.Op(body, SKPathOp.Union);
        Shapes.Edge(canvas, whole, Skin, width: 7);

        using var skin = Painters.Vertical(new(0, 14, 100, 90), Skin.Toward(SKColors.White, .45f), Skin, Skin.Shaded(.14f));
        using var paint = Painters.Brush(skin);
        canvas.DrawPath(whole, paint);
        // A shader takes precedence over the colour. Without this line, the colours set below
        // would have no effect.
        paint.Shader = null;
        Painters.Shine(canvas, new(29, 46), radius: 16, strength: 190);

        // Snout
        paint.Color = Skin.Shaded(.25f);
        // The darker oval is 2 units lower than the lighter one painted over it, and shows as a
        // crescent below the snout.
        canvas.DrawOval(50, 60, 18, 13, paint);
        paint.Color = Skin.Toward(SKColors.White, .3f);
        canvas.DrawOval(50, 58, 18, 13, paint);
        // Nostrils, eyes and the slot for coins
        paint.Color = Skin.Shaded(.6f);
        foreach (var side in new[] { -1, 1 })
        {
            // With side as -1 and 1, the nostrils are at x = 43 and 57, and the eyes at 29 and 71.
            canvas.DrawOval(50 + side * 7, 58, 3, 4.5f, paint);
            canvas.DrawOval(50 + side * 21, 44, 4, 5, paint);
        }
        canvas.DrawRoundRect(39, 24, 22, 5, 2.5f, 2.5f, paint);
        if (!isHurt) return;

        foreach (var side in new[] { -1, 1 })
        {
            // Worried eyes, which cover the calm ones
            paint.Color = SKColors.White;
            canvas.DrawOval(50 + side * 21, 44, 7, 8.5f, paint);
            paint.Color = Skin.Shaded(.75f);
            // The pupils are 1 unit further in and 4 higher than the white, which makes the look
            // worried.
            canvas.DrawOval(50 + side * 20, 40, 3, 3.6f, paint);
        }
        // The first line is the main crack. The others start at points on lines before them, such
        // as (40, 33), so move these points together. The crack keeps the dark colour of the
        // pupils, and it comes last because the paint only draws lines from here on.
        using var crack = SKPath.ParseSvgPathData("M44 16 46 24 40 33 48 41 45 47M40 33 33 36M46 24 54 29 58 38 68 36M58 38 60 44");
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 1.8f;
        paint.StrokeJoin = SKStrokeJoin.Round;
        paint.StrokeCap = SKStrokeCap.Round;
        canvas.DrawPath(crack, paint);
    }
}
