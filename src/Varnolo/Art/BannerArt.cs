/*
 * Builds ribbon sprites that repaint themselves from the area they are given and a captured colour
 * scheme. Painting goes from back to front: both folded ends, the slab that hides their inner
 * parts, a gloss on the upper half and, unless switched off, a star near either end. The ends,
 * stars and corners scale with the area's height alone, so a longer text stretches the band
 * without distorting them.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Ribbons for the highlights of a match. The band fills the area, and its folded ends stick out on both sides.</summary>
public static class BannerArt
{
    public static readonly Sprite Capture = Ribbon(ColorScheme.Go);
    public static readonly Sprite TieBreak = Ribbon(ColorScheme.Lilac);
    public static readonly Sprite Round = Ribbon(ColorScheme.Player);
    public static readonly Sprite Opponent = Ribbon(ColorScheme.Opponent);

    // These are small, so they have no stars beside the text.
    public static readonly Sprite ExtraMove = Ribbon(ColorScheme.Player, hasStars: false);
    public static readonly Sprite OpponentExtraMove = Ribbon(ColorScheme.Opponent, hasStars: false);

    private static Sprite Ribbon(ColorScheme colorScheme, bool hasStars = true) => new((canvas, area) =>
    {
        PaintEnd(canvas, area, colorScheme.Bottom, -1);
        PaintEnd(canvas, area, colorScheme.Bottom, 1);
        SlabArt.Paint(canvas, area, area.Height * .2f, colorScheme, area.Height * .07f);
        PaintGloss(canvas, area);
        if (hasStars) PaintStars(canvas, area, colorScheme.Bottom);
    }) { Bleed = 110 };

    /// <param name="side">-1 for the left end, 1 for the right.</param>
    private static void PaintEnd(SKCanvas canvas, SKRect area, SKColor colour, int side)
    {
        var height = area.Height;
        var edge = side < 0 ? area.Left : area.Right;
        var top = area.Top + height * .22f;
        var bottom = area.Top + height * 1.2f;

        // The factor side mirrors one outline for both ends. With a height of 100 and the right
        // edge at x = 500, it runs from 472, hidden under the band, to 546 outside, and the middle
        // point at 522 cuts the notch. The end hangs 20 below the area.
        using var end = Shapes.Polygon(
        [
            new(edge - side * height * .28f, top),
            new(edge + side * height * .46f, top),
            new(edge + side * height * .22f, (top + bottom) / 2),
            new(edge + side * height * .46f, bottom),
            new(edge - side * height * .28f, bottom),
        ]);
        Painters.Shadow(canvas, end, drop: 12, softness: 10);
        Painters.Fill(canvas, end, Painters.Vertical(new(0, top, 0, bottom), colour.Toward(Palette.Night, .12f), colour.Toward(Palette.Night, .36f)));

        // The folded part behind the band is in the band's shadow.
        var shade = Palette.Night.WithAlpha(150);
        // The shade is darkest at the band's edge and gone after a fifth of the height. Filling
        // the same outline again keeps it off the background.
        var fold = SKShader.CreateLinearGradient(new(edge, 0), new(edge + side * height * .2f, 0), [shade, shade.WithAlpha(0)], SKShaderTileMode.Clamp);
        Painters.Fill(canvas, end, fold);
    }

    private static void PaintGloss(SKCanvas canvas, SKRect area)
    {
        // The insets are fixed while the lower edge scales, so the band must be taller than about
        // 17 units, or the rectangle turns upside down.
        var upper = new SKRect(area.Left + 10, area.Top + 8, area.Right - 10, area.Top + area.Height * .46f);
        using var shape = Painters.Rounded(upper, area.Height * .14f);
        Painters.Fill(canvas, shape, Painters.Vertical(upper, SKColors.White.WithAlpha(70), SKColors.White.WithAlpha(16)));
    }

    // Embosses a small star at each end of the band.
    private static void PaintStars(SKCanvas canvas, SKRect area, SKColor colour)
    {
        var radius = area.Height * .13f;
        using var rounding = SKPathEffect.CreateCorner(radius * .2f);
        using var paint = new SKPaint { IsAntialias = true, PathEffect = rounding };
        foreach (var x in new[] { area.Left + area.Height * .3f, area.Right - area.Height * .3f })
        {
            // The dark star goes first and slightly lower, so only a thin edge of it shows below
            // the pale one. At a height of 100, the radius is 13 and the shift about 2.
            paint.Color = colour.Toward(Palette.Night, .35f);
            using (var shade = Painters.Star(new(x, area.MidY + radius * .16f), radius, points: 5, waist: .5f)) canvas.DrawPath(shade, paint);
            paint.Color = colour.Toward(SKColors.White, .75f);
            using (var star = Painters.Star(new(x, area.MidY), radius, points: 5, waist: .5f)) canvas.DrawPath(star, paint);
        }
    }
}
