/*
 * Paints a surface in layers from back to front: clouds of yellow and dark red as the fire, stone
 * plates over them, then a thin veil of soot over everything. The fire stays visible only where no
 * plate covers it. Each plate gets its stone, then the glow on its rim, then the skylight, and all
 * three use the same corner rounding so that their outlines match. The seeds are fixed.
 */
using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Plates of cooled lava over a fire of varying heat.</summary>
internal static class EmberArt
{
    private static readonly SKColor Stone = new(0x2E, 0x28, 0x3A), Soot = new(0x17, 0x10, 0x1E), Ash = new(0x8A, 0x82, 0xA6);

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(230, 230), new SKColor(0xFF, 0xF0, 0x90), strength: .9f, seed: 7);
        Painters.Clouds(canvas, area, new(330, 300), new SKColor(0x50, 0x0C, 0x18), strength: 1.5f, seed: 15);
        using var rounding = SKPathEffect.CreateCorner(10);
        foreach (var piece in Plates.Split(area, 168, seed: 4))
        {
            using var plate = Plates.Shape(piece, 5);
            PaintStone(canvas, plate, rounding);
            PaintFirelight(canvas, plate, rounding);
            PaintSkylight(canvas, plate, rounding);
        }
        Painters.Clouds(canvas, area, new(34, 30), Soot, strength: .4f, seed: 3);
    }

    private static void PaintStone(SKCanvas canvas, SKPath plate, SKPathEffect rounding)
    {
        using var stone = Painters.Vertical(plate.Bounds, Stone.Toward(Ash, .22f), Stone, Soot);
        using var paint = Painters.Brush(stone);
        paint.PathEffect = rounding;
        canvas.DrawPath(plate, paint);
    }

    /// <summary>Paints the glow of the fire on the inside of a plate's edge.</summary>
    private static void PaintFirelight(SKCanvas canvas, SKPath plate, SKPathEffect rounding)
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 10);
        using var paint = Painters.Pen(new SKColor(0xFF, 0x48, 0x18, 110), width: 14, blur);
        paint.PathEffect = rounding;
        canvas.Save();
        // Half of the 14 wide stroke lies outside the plate, and the clip removes it, so the glow
        // only reaches inwards. Without the restore below, the clip would also cut off the plates
        // that follow.
        canvas.ClipPath(plate, antialias: true);
        canvas.DrawPath(plate, paint);
        canvas.Restore();
    }

    /// <summary>Paints the light of the evening sky on a plate's upper edge.</summary>
    private static void PaintSkylight(SKCanvas canvas, SKPath plate, SKPathEffect rounding)
    {
        // The whole outline is stroked, but the gradient is already clear further down, so only
        // the upper edge shows.
        using var light = Painters.Vertical(plate.Bounds, Ash.WithAlpha(150), Ash.WithAlpha(0), Ash.WithAlpha(0));
        using var paint = Painters.Pen(light, width: 3);
        paint.PathEffect = rounding;
        canvas.DrawPath(plate, paint);
    }
}
