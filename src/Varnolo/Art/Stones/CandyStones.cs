/*
 * Paints one sweet for each pair of swirl and ground colours. Paint fills the ground disc, clips
 * to it, fills the path from Swirl, then restores the canvas before adding shade and shine. One
 * SKPaint serves the layers in turn, so their order decides both what covers what and which colour
 * or shader applies.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Stones;

/// <summary>Sweets: a swirl of two colours under a coat of sugar.</summary>
internal static class CandyStones
{
    private const int Arms = 4;
    private const float Twist = 1.5f;

    /// <summary>
    /// Must stay above All, because static fields are initialised in textual order and All reads
    /// this value for its looks.
    /// </summary>
    private static readonly SKColor Sugar = new(0xFF, 0xF8, 0xEE);

    public static readonly Sprite[] All = StoneArt.Each<(SKColor Swirl, SKColor Ground)>(Paint,
        (new(0xF0, 0x2E, 0x56), Sugar),
        (new(0x2E, 0x8C, 0xF0), Sugar),
        (new(0xFF, 0xB0, 0x20), new(0xFF, 0xF0, 0x9A)),
        (new(0x7A, 0x2E, 0xC0), new(0xF0, 0x9A, 0xE0)),
        (new(0x1E, 0x9E, 0x6A), new(0xC8, 0xF5, 0x8A)));

    private static void Paint(SKCanvas canvas, SKPoint centre, float radius, (SKColor Swirl, SKColor Ground) look)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = look.Ground };
        canvas.DrawCircle(centre, radius, paint);

        canvas.Save();
        using (var outline = new SKPathBuilder())
        {
            outline.AddCircle(centre.X, centre.Y, radius, SKPathDirection.Clockwise);
            using var shape = outline.Detach();
            canvas.ClipPath(shape, antialias: true);
        }
        paint.Color = look.Swirl;
        // An arm ends in a straight chord across 45°, whose middle lies at cos 22.5° = .92 of the
        // swirl's radius. The factor 1.2 puts it at 1.11 of the stone's radius, where the clip
        // hides it.
        using var swirl = Swirl(centre, radius * 1.2f);
        canvas.DrawPath(swirl, paint);
        canvas.Restore();

        using var shade = SKShader.CreateRadialGradient(centre + new SKPoint(0, -radius * .25f), radius * 1.3f,
            [Palette.Night.WithAlpha(0), Palette.Night.WithAlpha(10), Palette.Night.WithAlpha(150)], [0, .6f, 1], SKShaderTileMode.Clamp);
        paint.Shader = shade;
        canvas.DrawCircle(centre, radius, paint);
        Painters.Shine(canvas, centre, radius, 225);
    }

    private static SKPath Swirl(SKPoint centre, float radius)
    {
        const int steps = 16;
        using var builder = new SKPathBuilder();
        for (var arm = 0; arm < Arms; arm++)
        {
            var from = arm * MathF.Tau / Arms;
            builder.MoveTo(centre);
            for (var i = 1; i <= steps; i++) builder.LineTo(At(from, i));
            // Comes back along the arm's other edge, 45° further on, so arms and gaps are equally
            // wide. Close supplies the last line to the centre.
            for (var i = steps; i > 0; i--) builder.LineTo(At(from + MathF.PI / Arms, i));
            builder.Close();
        }
        return builder.Detach();

        SKPoint At(float angle, int step)
        {
            var share = step / (float)steps;
            var (sin, cos) = MathF.SinCos(angle + share * Twist);
            return centre + new SKPoint(cos * share * radius, sin * share * radius);
        }
    }
}
