using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Shallow water, with a net of sunlight on the sand.</summary>
internal static class LagoonArt
{
    // Positions as fractions of the slab, with the indexes of stone colours.
    private static readonly (float X, float Y, float Degrees, int Colour)[] Fish =
    [
        (.495f, .25f, 76, 5), (.5f, .475f, -70, 2), (.51f, .71f, 106, 5), (.075f, .155f, 40, 2), (.935f, .895f, 250, 1),
    ];

    public static void Paint(SKCanvas canvas, SKRect area)
    {
        Painters.Clouds(canvas, area, new(300, 260), new SKColor(0xFF, 0xF0, 0xC0), strength: .55f, seed: 12);
        Painters.Clouds(canvas, area, new(260, 340), new SKColor(0x08, 0x68, 0x9C), strength: .5f, seed: 5);
        Painters.Web(canvas, area, new(150, 120), new SKColor(0x0A, 0x70, 0x98, 90), .16f, seed: 3, new(0, 9));
        Painters.Web(canvas, area, new(150, 120), new SKColor(0xF4, 0xFF, 0xF0, 215), .085f, seed: 3);
        foreach (var (x, y, degrees, colour) in Fish)
        {
            // On a sideways board, all fish swim to the right, so that the light is on their backs.
            var direction = BoardArt.IsSideways(area) ? MathF.IEEERemainder(degrees - 90, 180) : degrees;
            PaintFish(canvas, BoardArt.GetPlace(area, x, y), direction, Palette.Stones[colour]);
        }
    }

    private static void PaintFish(SKCanvas canvas, SKPoint position, float degrees, SKColor colour)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(26, 0);
        builder.QuadTo(6, -17, -14, -3);
        builder.LineTo(-30, -13);
        builder.QuadTo(-24, 0, -30, 13);
        builder.LineTo(-14, 3);
        builder.QuadTo(6, 17, 26, 0);
        builder.Close();
        using var fish = builder.Detach();
        canvas.Save();
        canvas.Translate(position);
        canvas.Scale(1.5f);
        canvas.RotateDegrees(degrees);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 4);
        using (var shadow = Painters.Brush(new SKColor(0x04, 0x40, 0x60, 120), blur))
        {
            // The shadow is always below the fish, whichever way it swims.
            canvas.Save();
            canvas.RotateDegrees(-degrees);
            canvas.Translate(6, 20);
            canvas.RotateDegrees(degrees);
            canvas.DrawPath(fish, shadow);
            canvas.Restore();
        }
        Painters.Fill(
            canvas, fish,
            SKShader.CreateLinearGradient(new(0, -15), new(0, 15), [colour.Toward(SKColors.White, .5f), colour, colour.Shaded(.35f)], SKShaderTileMode.Clamp));
        using var paint = Painters.Brush(SKColors.White.WithAlpha(210));
        canvas.DrawOval(2, 0, 3.5f, 10, paint);
        paint.Color = Palette.Night;
        canvas.DrawCircle(15, -3, 2.6f, paint);
        canvas.Restore();
    }
}
