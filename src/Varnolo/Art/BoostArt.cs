using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The pictures of boosts. They look like square sweets, each in its own colour and with a white icon.</summary>
public static class BoostArt
{
    private static readonly SpriteSet<(ColorScheme ColorScheme, Sprite Icon)> Tiles = new(static look =>
        new((canvas, area) => Paint(canvas, area, look.ColorScheme, look.Icon)) { Bleed = 72 });

    /// <summary>The perk, a boost that isn't used up. That's why it looks like a medal instead of a sweet.</summary>
    public static readonly Sprite TakeOne = new(static (canvas, area) =>
    {
        SlabArt.Medal.PaintOn(canvas, area);
        var margin = area.Width * .21f;
        IconArt.TakeOne.PaintOn(canvas, SKRect.Inflate(area, -margin, -margin));
    }) { Bleed = 72 };

    public static readonly Sprite Swap = Tile(ColorScheme.Player, IconArt.Swap);
    public static readonly Sprite Burn = Tile(ColorScheme.Opponent, IconArt.Burn);

    /// <summary>A shining edge around the selected boost.</summary>
    public static readonly Sprite Chosen = new(static (canvas, area) =>
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 14);
        using var halo = Painters.Pen(Palette.Sun.WithAlpha(230), width: 40, blur);
        canvas.DrawRoundRect(area, 46, 46, halo);
        using var line = Painters.Pen(SKColors.White, width: 18);
        canvas.DrawRoundRect(area, 46, 46, line);
    }) { Bleed = 48 };

    public static Sprite Tile(ColorScheme colorScheme, Sprite icon) => Tiles[(colorScheme, icon)];

    private static void Paint(SKCanvas canvas, SKRect area, ColorScheme colorScheme, Sprite icon)
    {
        var corner = area.Width * .26f;
        SlabArt.Sweet(colorScheme, corner, depth: Math.Clamp(area.Width * .08f, 8, 16)).PaintOn(canvas, area);
        var margin = area.Width * .17f;
        using var face = Painters.Rounded(area, corner);
        canvas.Save();
        // The icon's shadow must not fall beside the tile.
        canvas.ClipPath(face, antialias: true);
        icon.PaintOn(canvas, SKRect.Inflate(area, -margin, -margin));
        canvas.Restore();
    }
}
