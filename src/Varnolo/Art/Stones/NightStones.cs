/*
 * Paints round pieces of sky, each from a sky colour, a light colour and a shared layout of stars.
 * Paint stacks shaders on the same disc: the body, a crescent of air, then a thin bright ring. The
 * shine and the stars come last, so nothing veils the stars.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Stones;

/// <summary>Pieces of the sky from dusk through midnight to dawn, with a rim of light and a few stars.</summary>
internal static class NightStones
{
    /// <summary>
    /// Position and size are shares of the stone's radius, with negative Y above the centre. Paint
    /// sets no clip, so distance plus size must stay below 1. The widest reach is the first star of
    /// Two: .31 + .42 = .73.
    /// </summary>
    private readonly record struct Star(float X, float Y, float Size);

    private static readonly Star[] One = [new(0, .05f, .62f)];
    private static readonly Star[] Two = [new(-.25f, .18f, .42f), new(.35f, -.2f, .3f)];
    private static readonly Star[] Three = [new(-.34f, .22f, .3f), new(.36f, .16f, .3f), new(0, -.3f, .3f)];

    public static readonly Sprite[] All = StoneArt.Each<(SKColor Sky, SKColor Light, Star[] Stars)>(Paint,
        (new(0x2A, 0x4C, 0xD6), new(0xFF, 0xE0, 0x7A), One),
        (new(0xF0, 0x9A, 0x78), new(0xFF, 0xF6, 0xD8), Two),
        (new(0x1C, 0x96, 0x84), new(0xC8, 0xFF, 0xE6), Three),
        (new(0x1C, 0x16, 0x30), new(0xD8, 0xDC, 0xFF), Two),
        (new(0x8A, 0x22, 0x68), new(0xFF, 0xC0, 0xE0), One));

    private static void Paint(SKCanvas canvas, SKPoint centre, float radius, (SKColor Sky, SKColor Light, Star[] Stars) look)
    {
        var (sky, light, stars) = look;
        using var paint = new SKPaint { IsAntialias = true };
        using var body = SKShader.CreateRadialGradient(centre + new SKPoint(0, radius * .3f), radius * 1.3f,
            [sky.Toward(SKColors.White, .16f), sky, sky.Toward(Palette.Night, .6f)], [0, .4f, 1], SKShaderTileMode.Clamp);
        paint.Shader = body;
        canvas.DrawCircle(centre, radius, paint);

        // Air around a planet: a crescent of light above, thinning out to the sides.
        using var air = SKShader.CreateRadialGradient(centre + new SKPoint(0, radius * .34f), radius * 1.34f,
            [sky.WithAlpha(0), sky.Toward(light, .5f).WithAlpha(90), sky.Toward(SKColors.White, .75f)], [.7f, .86f, 1], SKShaderTileMode.Clamp);
        // The gradient's centre lies .34 of the radius too low, so the top rim falls at 1.34 /
        // 1.34 = 1, the brightest stop, and the bottom rim at .66 / 1.34 = .49, where the air is
        // still transparent.
        paint.Shader = air;
        canvas.DrawCircle(centre, radius, paint);
        using var ground = SKShader.CreateRadialGradient(centre, radius, [sky.WithAlpha(0), sky.Toward(SKColors.White, .45f).WithAlpha(200)], [.86f, 1], SKShaderTileMode.Clamp);
        paint.Shader = ground;
        canvas.DrawCircle(centre, radius, paint);
        // A shader overrides the paint's colour, so the stars would show the ring's gradient if it
        // stayed set.
        paint.Shader = null;
        Painters.Shine(canvas, centre, radius, 90);

        paint.Color = light;
        foreach (var star in stars)
        {
            using var shape = Painters.Star(centre + new SKPoint(star.X * radius, star.Y * radius), star.Size * radius, 4, .36f);
            canvas.DrawPath(shape, paint);
        }
    }
}
