/*
 * Draws wooden chests from layered vector shapes in a square of 100 units. Closed chests come from
 * a sprite set keyed by look and outline width, which paints box, lid and lock in that order;
 * PaintFull instead paints straight onto the caller's canvas, with the contents between a raised
 * lid and the box. The lid and the box clip to their own shape before adding joints, straps and
 * shading, so these helpers may draw past the wood. PaintMetal gives straps, bars and lock plates
 * the same golden finish.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Small wooden chests with golden bands, for menus and the map.</summary>
public static class ChestArt
{
    public static readonly SKColor Timber = new(0xD2, 0x7E, 0x3A);

    /// <summary>
    /// In units of the 100 wide square. LargeClosed halves it to 3.5, and because the width is part
    /// of the key, both versions of a chest can exist side by side.
    /// </summary>
    private const float Outline = 7;

    private static readonly SpriteSet<(ChestLook Look, float Outline)> Chests = new(static chest => Shapes.Square(100, canvas =>
    {
        // The box starts at 46 and the lid ends at 49, so the lid overlaps it by 3 and leaves no
        // gap. The lock comes last because it sits across this seam.
        PaintBox(canvas, chest.Look.Wood, 46, chest.Outline);
        PaintLid(canvas, chest.Look.Wood, chest.Outline);
        PaintLock(canvas, chest.Look, 47);
    }));

    public static Sprite Closed(ChestLook chest) => Chests[(chest, Outline)];

    /// <summary>A closed chest with a thinner outline, for large sizes.</summary>
    public static Sprite LargeClosed(ChestLook chest) => Chests[(chest, Outline / 2)];

    /// <summary>Paints a small open chest, filled to the brim.</summary>
    internal static void PaintFull(SKCanvas canvas, ChestLook chest, Action<SKCanvas> contents)
    {
        // The order makes the contents look as if they lie inside: they cover the lid, and the box
        // then covers their lower part. The callback draws in the same 100 units and must leave
        // the matrix and clip as it found them, since the box and the lock follow.
        PaintRaisedLid(canvas, chest.Wood);
        contents(canvas);
        PaintBox(canvas, chest.Wood, 52, Outline);
        PaintLock(canvas, chest, 52);
    }

    private static void PaintLid(SKCanvas canvas, SKColor colour, float outline)
    {
        // The lid is 4 units wider than the box on either side.
        var area = new SKRect(7, 13, 93, 49);
        using var lid = Shapes.Rounded(area, topRadius: 27, bottomRadius: 5);
        Shapes.Edge(canvas, lid, colour, outline);
        Painters.Fill(canvas, lid, Painters.Vertical(area, colour.Toward(SKColors.White, .34f), colour.Toward(SKColors.White, .06f), colour.Shaded(.08f)));
        canvas.Save();
        canvas.ClipPath(lid, antialias: true);
        PaintJoints(canvas, colour, 26, 37);
        PaintStraps(canvas, 13, 49);
        // The oval's upper half is clipped away and its lower half ends at 26. The gradient runs
        // on to 30, so the gloss still has an alpha of about 46 there and ends in a visible curve.
        using (var gloss = Painters.Vertical(new(0, 13, 0, 30), SKColors.White.WithAlpha(130), SKColors.White.WithAlpha(20)))
        using (var paint = Painters.Brush(gloss)) canvas.DrawOval(50, 13, 50, 13, paint);
        canvas.Restore();
    }

    private static void PaintBox(SKCanvas canvas, SKColor colour, float top, float outline)
    {
        var front = new SKRect(11, top, 89, 90);
        using var box = Shapes.Rounded(front, topRadius: 3, bottomRadius: 10);
        Shapes.Edge(canvas, box, colour, outline);
        Painters.Fill(canvas, box, Painters.Vertical(front, colour.Shaded(.3f), colour.Shaded(.08f), colour.Shaded(.22f)));
        canvas.Save();
        canvas.ClipPath(box, antialias: true);
        // The joints move with the top: for 46 they lie at about 64.5 and 76.8, for 52 at about 68
        // and 78.6.
        PaintJoints(canvas, colour, top + (90 - top) * .42f, top + (90 - top) * .7f);
        PaintStraps(canvas, top, 90);
        PaintRivets(canvas, top + 22, 83);
        // Painted last, so that the shadow under the lid also falls on the straps.
        using (var shade = Painters.Vertical(new(0, top, 0, top + 17), Palette.Night.WithAlpha(150), Palette.Night.WithAlpha(0)))
        using (var paint = new SKPaint { Shader = shade }) canvas.DrawRect(front, paint);
        canvas.Restore();
    }

    private static void PaintRaisedLid(SKCanvas canvas, SKColor colour)
    {
        var area = new SKRect(8, 6, 92, 56);
        using var lid = Shapes.Rounded(area, topRadius: 26, bottomRadius: 4);
        Shapes.Edge(canvas, lid, colour, width: 7);
        Painters.Fill(canvas, lid, Painters.Vertical(area, Palette.Sun.Toward(SKColors.White, .4f), Palette.Sun.Shaded(.2f)));
        // Leaves 7 units of gold at the sides and the top. It reaches below the lid, so no gold
        // remains along the bottom, and PaintFull hides that end behind the box, which starts at
        // 52.
        using var hollow = Shapes.Rounded(new(15, 13, 85, 60), topRadius: 20, bottomRadius: 4);
        Painters.Fill(canvas, hollow, Painters.Vertical(area, colour.Shaded(.8f), colour.Shaded(.55f)));
    }

    private static void PaintJoints(SKCanvas canvas, SKColor colour, params float[] heights)
    {
        // The lines span the whole square and rely on the caller's clip to end at the wood.
        using var paint = new SKPaint { IsAntialias = true, StrokeWidth = 1.8f, Color = colour.Shaded(.6f).WithAlpha(120) };
        foreach (var y in heights) canvas.DrawLine(0, y, 100, y, paint);
    }

    private static void PaintStraps(SKCanvas canvas, float top, float bottom)
    {
        foreach (var x in new[] { 19f, 70f })
        {
            // Extended by 4 at both ends, so that the dark edge there falls outside the caller's
            // clip and only the long sides show one.
            using var strap = Painters.Rounded(new(x, top - 4, x + 11, bottom + 4), 0);
            PaintMetal(canvas, strap);
        }
    }

    private static void PaintRivets(SKCanvas canvas, params float[] heights)
    {
        using var edge = Painters.Brush(Palette.Sun.Shaded(.6f));
        using var head = Painters.Brush(Palette.Sun.Toward(SKColors.White, .45f));
        foreach (var x in new[] { 24.5f, 75.5f })
            foreach (var y in heights)
            {
                // Lower and larger than the head, it shows as a rim of 1.3 below and only .1
                // above. The x positions are the middles of the straps: 19 + 5.5 and 70 + 5.5.
                canvas.DrawCircle(x, y + .6f, 2.4f, edge);
                canvas.DrawCircle(x, y, 1.7f, head);
            }
    }

    private static void PaintLock(SKCanvas canvas, ChestLook chest, float y)
    {
        using var bar = Painters.Rounded(new(5, y - 5, 95, y + 5), 4);
        PaintMetal(canvas, bar);
        using var plate = Shapes.Rounded(new(35, y - 13, 65, y + 19), topRadius: 6, bottomRadius: 14);
        PaintMetal(canvas, plate);
        PaintMark(canvas, chest, 50, y + 2, 1);
    }

    /// <summary>Paints the emblem on the lock. At scale 1, it fits a lock plate that is 30 wide.</summary>
    internal static void PaintMark(SKCanvas canvas, ChestLook chest, float x, float y, float scale)
    {
        canvas.Save();
        // Emblems are drawn around (0, 0), which lands on the given point.
        canvas.Translate(x, y);
        canvas.Scale(scale);
        using var engraving = Painters.Brush(Palette.Sun.Shaded(.85f));
        if (chest.Emblem == "")
        {
            canvas.DrawCircle(0, 0, 10.5f, engraving);
            Painters.Stone(canvas, default, 9.2f, Palette.Stones[1]);
        }
        else
        {
            using var mark = SKPath.ParseSvgPathData(chest.Emblem);
            canvas.DrawPath(mark, engraving);
        }
        canvas.Restore();
    }

    private static void PaintMetal(SKCanvas canvas, SKPath shape)
    {
        // The stroke reaches 1.5 beyond the shape. The gradient then covers everything inside, so
        // just that border stays dark.
        using var edge = new SKPaint
        {
            IsAntialias = true, Color = Palette.Sun.Shaded(.7f), Style = SKPaintStyle.StrokeAndFill, StrokeWidth = 3, StrokeJoin = SKStrokeJoin.Round,
        };
        canvas.DrawPath(shape, edge);
        Painters.Fill(canvas, shape, Painters.Vertical(shape.Bounds, Palette.Sun.Toward(SKColors.White, .55f), Palette.Sun, Palette.Sun.Shaded(.25f)));
    }
}
