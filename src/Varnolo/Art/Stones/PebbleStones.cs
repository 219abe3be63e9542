/*
 * Paints one speckled pebble for each pair of colour and seed. Paint passes a single random
 * generator first to Outline and then through the loop of specks, so the order of the draws is
 * part of each pebble's look. An extra draw anywhere changes everything that follows it.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Stones;

/// <summary>Pebbles from a river: matte, speckled and none of them quite round.</summary>
internal static class PebbleStones
{
    public static readonly Sprite[] All = StoneArt.Each<(SKColor Colour, int Seed)>(Paint,
        (new(0xF2, 0xE8, 0xD8), 1), (new(0xE0, 0xA0, 0x5A), 2), (new(0x8F, 0xB4, 0x8A), 3), (new(0xB0, 0x4E, 0x3C), 4), (new(0x4A, 0x5A, 0x78), 5));

    private static void Paint(SKCanvas canvas, SKPoint centre, float radius, (SKColor Colour, int Seed) look)
    {
        var (colour, seed) = look;
        var random = new System.Random(seed);
        using var shape = Outline(centre, radius, random);
        Painters.Fill(canvas, shape, Painters.Round(centre + new SKPoint(-radius * .15f, -radius * .5f), radius * 1.6f,
            colour.Toward(SKColors.White, .4f), colour, colour.Toward(Palette.Night, .5f)));

        canvas.Save();
        // Specks reach up to .9 + .12 = 1.02 of the radius, past the uneven outline, so they need
        // the clip.
        canvas.ClipPath(shape, antialias: true);
        using var paint = new SKPaint { IsAntialias = true };
        for (var i = 0; i < 14; i++)
        {
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            // The square root spreads the specks evenly by area. A draw of .25 gives half the
            // maximum distance, and that inner circle holds a quarter of the area.
            var away = MathF.Sqrt(random.NextSingle()) * radius * .9f;
            paint.Color = i % 3 == 0 ? SKColors.White.WithAlpha(130) : colour.Toward(Palette.Night, .6f).WithAlpha(120);
            canvas.DrawCircle(centre.X + cos * away, centre.Y + sin * away, radius * (.05f + .07f * random.NextSingle()), paint);
        }
        canvas.Restore();
    }

    private static SKPath Outline(SKPoint centre, float radius, System.Random random)
    {
        var (phase, depth) = (random.NextSingle() * MathF.Tau, .03f + .025f * random.NextSingle());
        using var builder = new SKPathBuilder();
        for (var i = 0; i < 48; i++)
        {
            var angle = i * MathF.Tau / 48;
            // The whole multiples 2 and 3 bring both waves back to their start after a full turn,
            // so the outline closes without a step. At the greatest depth, .055, the distance can
            // fall to 1 - 2.1 × .055 = .88 of the radius.
            var far = radius * (1 - depth - depth * MathF.Cos(2 * angle + phase) * .7f - depth * MathF.Cos(3 * angle + phase * 2) * .4f);
            var at = centre + new SKPoint(MathF.Cos(angle) * far, MathF.Sin(angle) * far);
            if (i == 0) builder.MoveTo(at); else builder.LineTo(at);
        }
        builder.Close();
        return builder.Detach();
    }
}
