/*
 * Draws a faceted gem, four packs of gems and a padlock, in a square of 100 by 100 units. PaintGem
 * is the base: it draws one gem at a given place, size and angle, and PaintGems calls it for a
 * list of them. The packs differ in their lists and in the container, which is a bowl drawn here
 * or a chest from ChestArt. Gems are painted in list order, so later ones cover earlier ones.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Gems, single and in packs, and the lock. The heart, star and coin are in <see cref="TreasureArt"/>.</summary>
public static class GemArt
{
    /// <summary>
    /// The base colour of a gem. The facets are lighter or darker mixtures of it.
    /// </summary>
    private static readonly SKColor Blue = new(0x27, 0xA9, 0xFF);

    public static readonly Sprite Gem = Shapes.Square(100, static canvas => PaintGem(canvas, 50, 50, 100));

    /// <summary>The packs of gems. The more gems there are, the better their container: loose, in a heap, in a bowl, in a chest.</summary>
    public static readonly Sprite[] Packs =
    [
        Shapes.Square(100, static canvas => PaintGems(canvas, (34, 42, 50, -14), (67, 44, 46, 16), (50, 66, 58, 0))),
        Shapes.Square(100, static canvas =>
            PaintGems(canvas, (50, 24, 44, 4), (24, 46, 44, -18), (76, 46, 44, 18), (50, 48, 48, -4), (33, 72, 48, -8), (68, 72, 50, 10))),
        Shapes.Square(100, static canvas =>
        {
            // The gems come before the bowl, so that its front and lip hide their lower parts and
            // they seem to lie inside.
            PaintGems(canvas, (50, 18, 40, 4), (26, 32, 40, -20), (74, 32, 40, 20), (50, 36, 44, -6), (36, 50, 40, 10), (64, 50, 40, -8));
            PaintBowl(canvas);
        }),
        Shapes.Square(100, static canvas => ChestArt.PaintFull(canvas, ChestLook.Plain, static canvas =>
            PaintGems(canvas, (50, 24, 36, 4), (28, 34, 36, -16), (72, 34, 36, 16), (50, 40, 40, -6), (34, 50, 36, 12), (66, 50, 36, -10)))),
    ];

    /// <summary>The lock on features that aren't available yet. The level that unlocks them is shown below it.</summary>
    public static readonly Sprite Lock = Shapes.Square(100, static canvas =>
    {
        var metal = ColorScheme.Of(new(0xA8, 0x9A, 0xD8));
        using var shackle = SKPath.ParseSvgPathData("M30 50V32A20 20 0 0 1 70 32V50");
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 19, StrokeCap = SKStrokeCap.Round, Color = metal.Edge };
        canvas.DrawPath(shackle, paint);
        // The second, narrower stroke leaves (19 - 11) / 2 = 4 units of the dark first stroke
        // visible on each side as an outline.
        paint.StrokeWidth = 11;
        paint.Color = metal.Top.Toward(SKColors.White, .3f);
        canvas.DrawPath(shackle, paint);

        // The body starts at 42 and is painted after the shackle, so it covers the shackle's round
        // ends at 50.
        SlabArt.Paint(canvas, new(12, 42, 88, 88), corner: 16, metal, depth: 7);
        // The paint still strokes from the shackle. The keyhole, a disc with a slot below it, has
        // to be filled.
        paint.Style = SKPaintStyle.Fill;
        paint.Color = metal.Edge.Shaded(.4f);
        canvas.DrawCircle(50, 61, 7.5f, paint);
        canvas.DrawRoundRect(46, 61, 8, 17, 4, 4, paint);
    });

    private static void PaintGems(SKCanvas canvas, params (float X, float Y, float Size, float Turn)[] gems)
    {
        foreach (var (x, y, size, turn) in gems) PaintGem(canvas, x, y, size, turn);
    }

    private static void PaintGem(SKCanvas canvas, float x, float y, float size, float turn = 0)
    {
        canvas.Save();
        // The last transformation applies first: a point is centred on (50, 50), scaled, turned
        // and only then moved to its place. For a gem of size 58 at (50, 66) without a turn, the
        // lowest point at y = 90 lands at 66 + 40 * .58 = 89.2.
        canvas.Translate(x, y);
        canvas.RotateDegrees(turn);
        canvas.Scale(size / 100);
        canvas.Translate(-50, -50);
        using var outline = Shapes.Polygon(rounding: 7, new(29, 14), new(71, 14), new(94, 43), new(50, 90), new(6, 43));
        // The edge is painted before the clip is set, because the clip would remove the part
        // outside the outline.
        Shapes.Edge(canvas, outline, Blue, width: 10);

        canvas.Save();
        canvas.ClipPath(outline, antialias: true);
        // Negative values darken a facet.
        (string Facet, float Light)[] facets =
        [
            // Background
            ("M0 0H100V100H0Z", .16f),
            // Upper half
            ("M29 14L6 43H32Z", .3f), ("M29 14L32 43L50 14Z", .6f), ("M50 14L32 43H68Z", .82f), ("M50 14L68 43L71 14Z", .5f), ("M71 14L68 43H94Z", .08f),
            // Lower half
            ("M6 43H32L50 90Z", .02f), ("M32 43H68L50 90Z", .32f), ("M68 43H94L50 90Z", -.28f),
        ];
        // The thin stroke makes neighbouring facets overlap slightly, so that no fine lines show
        // between their smoothed edges.
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = .6f, StrokeJoin = SKStrokeJoin.Round };
        foreach (var (facet, light) in facets)
        {
            paint.Color = light > 0 ? Blue.Toward(SKColors.White, light) : Blue.Shaded(-light);
            using var shape = SKPath.ParseSvgPathData(facet);
            canvas.DrawPath(shape, paint);
        }
        using var shine = Painters.Brush(SKColors.White.WithAlpha(210));
        using var spark = SKPath.ParseSvgPathData("M38 18Q38 27 47 27Q38 27 38 36Q38 27 29 27Q38 27 38 18Z");
        canvas.DrawPath(spark, shine);
        // The first restore removes the clip, the second one the transformation. Without both, the
        // next gem would be placed relative to this one.
        canvas.Restore();
        canvas.Restore();
    }

    private static void PaintBowl(SKCanvas canvas)
    {
        using var bowl = SKPath.ParseSvgPathData("M8 54H92C92 76 76 90 62 90H38C24 90 8 76 8 54Z");
        Shapes.Edge(canvas, bowl, ChestArt.Timber, width: 8);
        Painters.Fill(
            canvas, bowl, Painters.Vertical(new(0, 54, 0, 90), ChestArt.Timber.Toward(SKColors.White, .2f), ChestArt.Timber, ChestArt.Timber.Shaded(.3f)));
        canvas.Save();
        // The grooves and the shade are wider than the bowl, which narrows towards its foot, so
        // they're cut to its shape.
        canvas.ClipPath(bowl, antialias: true);
        using (var groove = Painters.Pen(ChestArt.Timber.Shaded(.7f).WithAlpha(150), width: 2.2f))
        {
            // Sweeping 180 degrees from the right gives the lower half of the oval. The light copy
            // 2 units below makes the groove look carved.
            canvas.DrawArc(new(0, 30, 100, 76), startAngle: 0, sweepAngle: 180, useCenter: false, groove);
            groove.Color = SKColors.White.WithAlpha(60);
            canvas.DrawArc(new(0, 32, 100, 78), startAngle: 0, sweepAngle: 180, useCenter: false, groove);
        }
        using (var shade = Painters.Vertical(new(0, 58, 0, 70), Palette.Night.WithAlpha(120), Palette.Night.WithAlpha(0)))
        using (var paint = new SKPaint { Shader = shade }) canvas.DrawRect(0, 54, 100, 36, paint);
        canvas.Restore();
        using var lip = Painters.Rounded(new(4, 50, 96, 61), 5.5f);
        Shapes.Edge(canvas, lip, ChestArt.Timber, width: 3);
        Painters.Fill(
            canvas, lip, Painters.Vertical(new(0, 50, 0, 61), ChestArt.Timber.Toward(SKColors.White, .5f), ChestArt.Timber.Toward(SKColors.White, .1f)));
    }
}
