/*
 * Paints windows, doors, bushes, flags and shading straight onto the caller's canvas. Windows and
 * doors stack arches of different sizes, back to front, so the order of the calls decides what
 * stays visible. Bushes and flags are fixed paths around their own origin, which Layers.Put moves
 * into place. Since y grows downwards, heights are subtracted from it.
 */
using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Small parts for building landmarks. Each is positioned by its bottom centre.</summary>
static class Props
{
    public static readonly SKColor Wood = new(0x8A, 0x50, 0x46), Dark = new(0x4A, 0x2A, 0x52), Lamp = new(0xFF, 0xD2, 0x78), Cream = new(0xFB, 0xE8, 0xD4);

    /// <summary>Paints a lit window with a round top.</summary>
    public static void Window(SKCanvas canvas, float x, float y, float width = 24, float height = 40)
    {
        canvas.Glow(new(0xFF, 0xC8, 0x70, 110), x, y - height / 2, height * 1.1f);
        // The frame shows 4 units at the sides and top and 3 below, because it starts lower and is
        // 7 taller.
        Arch(canvas, Dark, x, y + 3, width + 8, height + 7);
        Arch(canvas, Lamp, x, y, width, height);
        // Path data needs decimal points, so the numbers mustn't be formatted with the user's
        // culture.
        canvas.Stroke(Dark.WithAlpha(150), FormattableString.Invariant($"M{x} {y} V{y - height} M{x - width / 2} {y - height * .45f} H{x + width / 2}"), width: 3);
    }

    public static void Door(SKCanvas canvas, float x, float y, float width = 46, float height = 66)
    {
        // Frame and door share the same bottom, so there's no sill: 5 units show at each side, 6
        // above.
        Arch(canvas, Dark, x, y, width + 10, height + 6);
        Arch(canvas, Wood, x, y, width, height);
        canvas.Stroke(Dark.WithAlpha(120), FormattableString.Invariant($"M{x - width / 6} {y} V{y - height + 6} M{x + width / 6} {y} V{y - height + 6}"), width: 3);
        canvas.Dot(Lamp, x + width * .3f, y - height * .42f, 3.5f, 3.5f);
    }

    public static void Arch(SKCanvas canvas, SKColor colour, float x, float y, float width, float height)
    {
        // Half the width as radius makes the top a semicircle: a 24 by 40 window curves over its
        // upper 12 units.
        using var shape = Shapes.Rounded(new(x - width / 2, y - height, x + width / 2, y), width / 2, bottomRadius: 2);
        using var paint = Painters.Brush(colour);
        canvas.DrawPath(shape, paint);
    }

    public static void Bush(SKCanvas canvas, SKColor colour, float x, float y, float scale = 1) => Layers.Put(canvas, x, y, scale, c =>
    {
        c.Fill(colour, "M-44 0 A22 22 0 0 1 -34 -34 A26 26 0 0 1 10 -44 A22 22 0 0 1 40 -20 A12 12 0 0 1 42 0 Z", rounding: 5);
        c.Fill(colour.Toward(SKColors.White, .2f), "M-32 -16 A18 18 0 0 1 -22 -32 A22 22 0 0 1 8 -38 A26 20 0 0 1 -32 -16 Z", rounding: 4);
    });

    public static void Flag(SKCanvas canvas, SKColor colour, float x, float y) => Layers.Put(canvas, x, y, 1, c =>
    {
        c.Stroke(Wood, "M0 0 V-52", width: 6);
        c.Fill(colour, "M2 -52 C14 -60 24 -44 44 -50 L36 -36 L44 -22 C24 -16 14 -32 2 -24 Z", rounding: 2);
    });

    /// <summary>Darkens the side of an object that's in shadow.</summary>
    public static void Shade(SKCanvas canvas, string shape) => canvas.Fill(Dark.WithAlpha(64), shape, rounding: 4);
}
