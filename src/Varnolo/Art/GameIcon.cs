/*
 * Draws the icon as a slab with a glass stone on top, both sized in fractions of the area.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The icon of the game: a glass stone in its pit.</summary>
public static class GameIcon
{
    public static readonly Sprite Image = new(static (canvas, area) =>
    {
        var slab = SKRect.Create(area.Left + area.Width * .04f, area.Top + area.Height * .02f, area.Width * .92f, area.Height * .86f);
        SlabArt.Paint(canvas, slab, corner: area.Width * .22f, ColorScheme.Hero, depth: area.Height * .07f);
        canvas.Save();
        // The stone is painted from the origin, so the canvas is moved instead. .2 + .6 + .2
        // centres it horizontally.
        canvas.Translate(area.Left + area.Width * .2f, area.Top + area.Height * .12f);
        StoneArt.Glass[3].PaintOn(canvas, SKRect.Create(area.Width * .6f, area.Height * .6f));
        canvas.Restore();
    });
}
