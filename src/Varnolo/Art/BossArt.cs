/*
 * Paints a round portrait whose head and crown rise out of the frame while the shoulders stay
 * inside it. Portrait looks up a sprite keyed by character, and Paint draws it from back to front:
 * slab, sky, then the bust and PaintCrown through a shared clip. The bust and the crown are each
 * drawn in small coordinate systems of their own, nested by matrix calls, so the order of those
 * calls and the pairing of saves and restores matter.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Whoever guards a chest, shown large.</summary>
public static class BossArt
{
    /// <summary>
    /// The bleed is needed because the crown's centre lands about .97 of a radius above the middle,
    /// which puts nearly half the crown above the area.
    /// </summary>
    private static readonly SpriteSet<Character> Portraits = new(static character => new((canvas, area) => Paint(canvas, area, character)) { Bleed = 120 });

    /// <summary>A boss wears a crown and leans out of the frame; everybody else stays inside.</summary>
    public static Sprite Portrait(Character character) => Portraits[character];

    private static void Paint(SKCanvas canvas, SKRect area, Character character)
    {
        var (middle, radius) = (new SKPoint(area.MidX, area.MidY), area.Width / 2);
        using var disc = Painters.Rounded(area, radius);
        SlabArt.Paint(canvas, disc, Coat.Opponent, 12);
        var sky = SKRect.Inflate(area, -radius * .11f, -radius * .11f);
        using var inside = Painters.Rounded(sky, radius);
        Painters.Fill(canvas, inside, Painters.Vertical(sky, new SKColor(0xE4, 0xF4, 0xFF), new SKColor(0x8C, 0xC4, 0xF0)));

        // Below, the frame holds the shoulders; above, nothing holds the head.
        using var above = Painters.Rounded(new(area.Left - radius, area.Top - radius, area.Right + radius, area.MidY), 0);
        using var window = inside.Op(above, SKPathOp.Union);
        canvas.Save();
        canvas.ClipPath(window, antialias: true);
        canvas.Translate(middle.X, middle.Y - radius * .08f);
        canvas.RotateDegrees(-4);
        canvas.Scale(radius * 1.2f);
        // The layer holds the bust alone while PaintLight runs, so that whatever the light blends
        // with is the bust and not the sky behind it.
        canvas.SaveLayer();
        using (var paint = new SKPaint { IsAntialias = true }) PortraitArt.PaintBust(canvas, paint, character);
        PortraitArt.PaintLight(canvas);
        canvas.Restore();
        // Still in bust units, where 1 is 1.2 radii. The crown's 100 units shrink to .66 of these,
        // about .79 of a radius, and turn around their own centre at (50, 50).
        canvas.Translate(.1f, -.74f);
        canvas.RotateDegrees(12);
        canvas.Scale(.0066f);
        canvas.Translate(-50, -50);
        PaintCrown(canvas);
        canvas.Restore();
    }

    /// <summary>Whoever wears it guards a chest.</summary>
    private static void PaintCrown(SKCanvas canvas)
    {
        using var points = Shapes.Polygon(4, new(16, 80), new(8, 32), new(30, 52), new(50, 18), new(70, 52), new(92, 32), new(84, 80));
        // Joined into one path, so that the edge and the gradient run around points and balls
        // without seams.
        using var outline = points.Op(Balls(), SKPathOp.Union);
        Shapes.Edge(canvas, outline, Palette.Sun, 9);
        Painters.Fill(canvas, outline, Painters.Vertical(new(0, 14, 0, 80), Palette.Sun.Toward(SKColors.White, .5f), Palette.Sun, Palette.Sun.Shaded(.2f)));
        using var band = Painters.Rounded(new(17, 66, 83, 76), 5);
        using var paint = new SKPaint { IsAntialias = true, Color = Palette.Sun.Shaded(.45f) };
        canvas.DrawPath(band, paint);
        Painters.Stone(canvas, new(50, 58), 9, Palette.Stones[1]);

        static SKPath Balls()
        {
            using var builder = new SKPathBuilder();
            builder.AddCircle(8, 30, 7);
            builder.AddCircle(50, 16, 8);
            builder.AddCircle(92, 30, 7);
            return builder.Detach();
        }
    }
}
