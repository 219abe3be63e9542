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
        using var glow = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 10);
        using var paint = new SKPaint { IsAntialias = true, PathEffect = rounding };
        foreach (var piece in Plates.Split(area, 168, seed: 4))
        {
            using var plate = Plates.Shape(piece, 5);
            var bounds = plate.Bounds;
            using var stone = Painters.Vertical(bounds, Stone.Toward(Ash, .22f), Stone, Soot);
            paint.Style = SKPaintStyle.Fill;
            paint.Shader = stone;
            paint.MaskFilter = null;
            paint.Color = SKColors.Black;
            canvas.DrawPath(plate, paint);

            // The edges are lit by the fire from below and by the evening sky from above.
            canvas.Save();
            canvas.ClipPath(plate, antialias: true);
            paint.Style = SKPaintStyle.Stroke;
            paint.Shader = null;
            paint.MaskFilter = glow;
            paint.StrokeWidth = 14;
            paint.Color = new(0xFF, 0x48, 0x18, 110);
            canvas.DrawPath(plate, paint);
            canvas.Restore();
            using var rim = Painters.Vertical(bounds, Ash.WithAlpha(150), Ash.WithAlpha(0), Ash.WithAlpha(0));
            paint.Shader = rim;
            paint.MaskFilter = null;
            paint.StrokeWidth = 3;
            paint.Color = SKColors.Black;
            canvas.DrawPath(plate, paint);
        }
        Painters.Clouds(canvas, area, new(34, 30), Soot, strength: .4f, seed: 3);
    }
}
