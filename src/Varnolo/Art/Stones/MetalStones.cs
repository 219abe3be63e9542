using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Stones;

/// <summary>Polished metal: it mirrors a bright sky, a dark horizon and the light ground, with hard steps between them.</summary>
internal static class MetalStones
{
    private static readonly float[] Bands = [.23f, .36f, .50f, .61f, .66f, .76f, .92f, 1];

    public static readonly Sprite[] All = StoneArt.Each(Paint,
        new SKColor(0xE6, 0xEC, 0xF6), new SKColor(0xFF, 0xBE, 0x2E), new SKColor(0xE0, 0x6A, 0x3C), new SKColor(0x2F, 0x78, 0xE0), new SKColor(0x55, 0x52, 0x68));

    private static void Paint(SKCanvas canvas, SKPoint centre, float radius, SKColor metal)
    {
        var (bright, dark) = (metal.Toward(SKColors.White, .85f), metal.Toward(Palette.Night, .3f).Shaded(.6f));

        // Rings around a far point above are the bands that a ball shows: they sag in the middle.
        using var mirror = SKShader.CreateRadialGradient(centre + new SKPoint(-radius * .35f, -radius * 1.6f), radius * 2.65f,
            [metal.Shaded(.2f), bright, metal.Toward(SKColors.White, .2f), metal, dark, metal.Shaded(.45f), metal.Toward(SKColors.White, .45f), bright], Bands, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { IsAntialias = true, Shader = mirror };
        canvas.DrawCircle(centre, radius, paint);

        using var edge = SKShader.CreateRadialGradient(centre, radius, [dark.WithAlpha(0), dark.WithAlpha(170)], [.76f, 1], SKShaderTileMode.Clamp);
        paint.Shader = edge;
        canvas.DrawCircle(centre, radius, paint);

        using var spark = Painters.Round(centre + new SKPoint(-radius * .3f, -radius * .45f), radius * .34f, SKColors.White, SKColors.White.WithAlpha(0));
        paint.Shader = spark;
        canvas.DrawCircle(centre, radius, paint);
    }
}
