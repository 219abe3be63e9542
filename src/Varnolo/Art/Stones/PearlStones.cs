/*
 * Paints one pearl for each pair of body and sheen colours. Paint covers a shaded disc with two
 * soft lights, the sheen at the lower right and white at the upper left. Both use a slightly
 * smaller disc, which leaves the outermost rim to the body.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Stones;

/// <summary>Pearls: no hard highlight, but light that seems to come from within and a sheen of a second colour.</summary>
internal static class PearlStones
{
    public static readonly Sprite[] All = StoneArt.Each<(SKColor Colour, SKColor Sheen)>(Paint,
        (new(0xFB, 0xF4, 0xEC), new(0xF2, 0xB8, 0xD8)),
        (new(0xEE, 0x86, 0xA4), new(0xFF, 0xE3, 0x9E)),
        (new(0xD0, 0x94, 0x2C), new(0xFF, 0xF0, 0xB0)),
        (new(0x5F, 0xA9, 0xB8), new(0xB8, 0xF5, 0xD0)),
        (new(0x4A, 0x42, 0x66), new(0x6F, 0xD8, 0xC0)));

    private static void Paint(SKCanvas canvas, SKPoint centre, float radius, (SKColor Colour, SKColor Sheen) look)
    {
        var (colour, sheen) = look;
        using var paint = new SKPaint { IsAntialias = true };
        // The centre is shifted by .46 of the radius, so the far rim lies at 1.46 / 1.45, just
        // past the last stop. There the sheen brightens the edge again after the dark band at .86,
        // while the near rim, at .54 / 1.45 = .37, stays pale.
        using var body = SKShader.CreateRadialGradient(centre + new SKPoint(-radius * .28f, -radius * .36f), radius * 1.45f,
            [colour.Toward(SKColors.White, .75f), colour, colour.Toward(Palette.Night, .42f), colour.Toward(sheen, .5f)], [0, .42f, .86f, 1], SKShaderTileMode.Clamp);
        paint.Shader = body;
        canvas.DrawCircle(centre, radius, paint);

        using var glow = Painters.Round(centre + new SKPoint(radius * .25f, radius * .5f), radius * .62f, sheen.WithAlpha(200), sheen.WithAlpha(0));
        paint.Shader = glow;
        canvas.DrawCircle(centre, radius * .96f, paint);

        using var light = Painters.Round(centre + new SKPoint(-radius * .28f, -radius * .4f), radius * .42f, SKColors.White, SKColors.White.WithAlpha(190), SKColors.White.WithAlpha(0));
        paint.Shader = light;
        canvas.DrawCircle(centre, radius * .96f, paint);
    }
}
