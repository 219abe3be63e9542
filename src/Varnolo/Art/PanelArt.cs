/*
 * Defines the buttons, badges and panels as sprites that are painted to fit the area they get,
 * instead of having a fixed size. All raised ones go through Slab and differ only in colour,
 * corner and depth, while Inset has its own painter for a sunken look.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Buttons and panels: slabs of solid colour that one wants to press.</summary>
public static class PanelArt
{
    public static readonly Sprite Go = Button(Palette.Go);
    public static readonly Sprite Player = Button(Palette.Player);
    public static readonly Sprite Opponent = Button(Palette.Opponent);
    public static readonly Sprite Sun = Button(Palette.Sun);
    public static readonly Sprite Lilac = Button(Palette.Lilac);

    /// <summary>A button that cannot be pressed now.</summary>
    public static readonly Sprite Off = Button(new(0x6E, 0x5F, 0x9C));

    public static readonly Sprite Panel = Slab(new(0x5D, 0x3E, 0xB0), 64, 16);
    public static readonly Sprite Inset = new(static (canvas, area) => PaintInset(canvas, area)) { Bleed = 8 };
    /// <summary>
    /// The infinite corner becomes half the height when the area is known: a badge 40 high gets a
    /// corner of 20.
    /// </summary>
    public static readonly Sprite Badge = Slab(Palette.Opponent, float.PositiveInfinity, 5);
    public static readonly Sprite PlayerBadge = Slab(Palette.Player, float.PositiveInfinity, 5);

    /// <summary>
    /// The corner of 48 needs a height of at least 96. A button 60 high gets 30 instead.
    /// </summary>
    private static Sprite Button(SKColor colour) => Slab(colour, 48, 12);

    /// <param name="corner">At most half the height, so that infinity makes a pill.</param>
    public static Sprite Slab(SKColor colour, float corner, float depth) => new((canvas, area) =>
        Painters.Slab(canvas, area, Math.Min(corner, area.Height / 2), colour, depth)) { Bleed = 56 };

    /// <summary>
    /// The rim is dark at the top and light at the bottom, the reverse of a raised object, and this
    /// makes the area look sunken.
    /// </summary>
    private static void PaintInset(SKCanvas canvas, SKRect area)
    {
        var corner = Math.Min(44, area.Height / 2);
        using var shape = Painters.Rounded(area, corner);
        Painters.Fill(canvas, shape, Painters.Vertical(area, new SKColor(0x2C, 0x1C, 0x62), new SKColor(0x3A, 0x27, 0x7C)));
        Painters.Rim(canvas, area, corner, 3, SKColors.Black.WithAlpha(90), SKColors.White.WithAlpha(60));
    }
}
