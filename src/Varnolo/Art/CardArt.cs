using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The cards for prizes and collectable items: a slab in the colour of the rarity around a dark window.</summary>
public static class CardArt
{
    private const float TileCorner = 48;

    private static readonly SpriteSet<RarityLook> Cards = new(static rarity =>
        new((canvas, area) => Paint(canvas, area, rarity.Colour, corner: 72, frame: 24, depth: 16)) { Bleed = 72 });
    private static readonly SpriteSet<RarityLook> Tiles = new(static rarity =>
        new((canvas, area) => Paint(canvas, area, rarity.Colour, TileCorner, frame: 12, depth: 12)) { Bleed = 48 });

    /// <summary>A single card, for a prize.</summary>
    public static Sprite Card(RarityLook rarity) => Cards[rarity];

    /// <summary>A card in a row of cards.</summary>
    public static Sprite Tile(RarityLook rarity) => Tiles[rarity];

    /// <summary>The shining edge of the selected tile.</summary>
    public static readonly Sprite Chosen = new(static (canvas, area) =>
    {
        var outline = new SKRect(area.Left - 4, area.Top - 4, area.Right + 4, area.Bottom + 16);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 12);
        using var halo = Painters.Pen(Palette.Sun.WithAlpha(220), width: 20, blur);
        canvas.DrawRoundRect(outline, TileCorner + 4, TileCorner + 4, halo);
        using var line = Painters.Pen(Palette.Sun.Toward(SKColors.White, .2f), width: 10);
        canvas.DrawRoundRect(outline, TileCorner + 4, TileCorner + 4, line);
    }) { Bleed = 56 };

    /// <summary>Rays in all directions, to draw behind prizes and other highlighted items. They're white, so that each use can tint them.</summary>
    public static readonly Sprite Rays = new(static (canvas, area) => PaintRays(canvas, new(area.MidX, area.MidY), area.Width / 2, SKColors.White));

    private static void Paint(SKCanvas canvas, SKRect area, SKColor colour, float corner, float frame, float depth)
    {
        SlabArt.Paint(canvas, area, corner, ColorScheme.Of(colour), depth);

        var window = SKRect.Inflate(area, -frame, -frame);
        var dark = colour.Shaded(.8f).Toward(Palette.Night, .5f);
        using var shape = Painters.Rounded(window, corner - frame);
        Painters.Fill(canvas, shape, Painters.Vertical(window, dark, colour.Shaded(.6f).Toward(Palette.Dusk, .5f)));

        // Paint a glow in the card's colour behind the item.
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        var centre = new SKPoint(window.MidX, window.Top + window.Height * .42f);
        Painters.Fill(
            canvas, shape, Painters.Round(centre, window.Height * .5f, colour.Toward(SKColors.White, .7f), colour.WithAlpha(150), colour.WithAlpha(0)));
        PaintRays(canvas, centre, window.Height, SKColors.White.WithAlpha(28));
        // The frame casts a shadow into the window.
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, frame * .6f))
        using (var shade = Painters.Pen(dark.WithAlpha(200), frame, blur))
        {
            canvas.Translate(0, frame * .3f);
            canvas.DrawPath(shape, shade);
        }
        canvas.Restore();
        Painters.Rim(canvas, SKRect.Inflate(window, 3, 3), corner - frame + 3, width: 3, SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(150));
    }

    internal static void PaintRays(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        const int rays = 12;
        using var builder = new SKPathBuilder();
        for (var i = 0; i < rays; i++) builder.AddPoly([centre, At(i - .24f), At(i + .24f)], close: true);
        using var shape = builder.Detach();
        SKColor[] colours = [colour, colour.WithAlpha((byte)(colour.Alpha * .7f)), colour.WithAlpha(0)];
        Painters.Fill(canvas, shape, SKShader.CreateRadialGradient(centre, radius, colours, [0, .35f, 1], SKShaderTileMode.Clamp));

        SKPoint At(float ray)
        {
            var (sin, cos) = MathF.SinCos(ray / rays * MathF.Tau);
            return new(centre.X + sin * radius, centre.Y - cos * radius);
        }
    }
}
