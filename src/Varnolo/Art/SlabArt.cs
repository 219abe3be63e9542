using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// The two surfaces of all menus: raised slabs for anything that can be pressed or taken, and carved sockets for anything that just holds content.
/// </summary>
public static class SlabArt
{
    public const float Pill = float.PositiveInfinity;

    /// <summary>How far the shadow of a slab extends.</summary>
    public const float Shadow = 72;

    private static readonly SpriteSet<(ColorScheme ColorScheme, float Corner, float Depth)> Slabs = new(static look =>
        new((canvas, area) => Paint(canvas, area, look.Corner, look.ColorScheme, look.Depth)) { Bleed = Shadow });

    private static readonly SpriteSet<(ColorScheme ColorScheme, float Corner, float Depth)> Sweets = new(static look =>
        new((canvas, area) => PaintSweet(canvas, area, look.Corner, look.ColorScheme, look.Depth)) { Bleed = Shadow });

    /// <summary>Returns a panel, card, button or badge.</summary>
    /// <param name="corner">Limited to half the height, so infinity gives a pill shape.</param>
    /// <param name="depth">16 for panels and the main button, 12 for cards and tiles, 8 for buttons, 6 for badges.</param>
    public static Sprite Slab(ColorScheme colorScheme, float corner, float depth) => Slabs[(colorScheme, corner, depth)];

    /// <summary>Returns a slab with a candy-like gloss, for level stones and boosts.</summary>
    public static Sprite Sweet(ColorScheme colorScheme, float corner, float depth) => Sweets[(colorScheme, corner, depth)];

    private static void PaintSweet(SKCanvas canvas, SKRect area, float corner, ColorScheme colorScheme, float depth)
    {
        Paint(canvas, area, corner, colorScheme, depth);
        using var face = Painters.Rounded(area, corner);
        using var light = Painters.Vertical(area, SKColors.White.WithAlpha(96), SKColors.White.WithAlpha(16));
        using var gloss = Painters.Brush(light);
        canvas.Save();
        canvas.ClipPath(face, antialias: true);
        canvas.DrawOval(area.MidX, area.Top + area.Height * .12f, area.Width * .62f, area.Height * .34f, gloss);
        canvas.Restore();
    }

    public static void Paint(SKCanvas canvas, SKRect area, float corner, ColorScheme colorScheme, float depth)
    {
        using var shape = Painters.Rounded(area, Math.Min(corner, Math.Min(area.Width, area.Height) / 2));
        Paint(canvas, shape, colorScheme, depth);
    }

    /// <summary>
    /// Paints a slab of any outline: a soft shadow, an edge in the scheme's darker shade, a face lit from above, and a thin bright rim.
    /// </summary>
    public static void Paint(SKCanvas canvas, SKPath shape, ColorScheme colorScheme, float depth)
    {
        Painters.Shadow(canvas, shape, depth + 10, softness: 14);
        using (var edge = Painters.Brush(colorScheme.Edge))
            // Copies of the shape, each slightly higher than the one before, form the edge.
            for (var offset = depth; offset > 0; offset -= 2)
            {
                canvas.Translate(0, offset);
                canvas.DrawPath(shape, edge);
                canvas.Translate(0, -offset);
            }
        var area = shape.Bounds;
        Painters.Fill(canvas, shape, colorScheme.Top, colorScheme.Bottom);

        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        var rimHeight = Math.Min(area.Height, 200);
        using var light = Painters.Vertical(new(0, area.Top, 0, area.Top + rimHeight), SKColors.White.WithAlpha(120), SKColors.White.WithAlpha(0));
        using var rim = Painters.Pen(light, width: 9);
        canvas.DrawPath(shape, rim);
        canvas.Restore();
    }

    /// <summary>Darkens everything behind a popup.</summary>
    public static readonly Sprite Shade = new(static (canvas, area) =>
    {
        using var paint = new SKPaint { Color = Palette.Night.WithAlpha(190) };
        canvas.DrawRect(area, paint);
    });

    /// <summary>A carved recess for content.</summary>
    public static readonly Sprite Socket = new(static (canvas, area) => Carve(canvas, area, 40)) { Bleed = 8 };

    /// <summary>A socket with tighter corners, for one or two lines of text.</summary>
    public static readonly Sprite SmallSocket = new(static (canvas, area) => Carve(canvas, area, 24)) { Bleed = 8 };

    /// <summary>A pill-shaped socket in which something slides or fills up, for tabs, switches and bars.</summary>
    public static readonly Sprite Groove = new(static (canvas, area) => Carve(canvas, area, Pill)) { Bleed = 8 };

    /// <summary>An empty socket with a dashed edge, for something the player can add.</summary>
    public static readonly Sprite Waiting = new(static (canvas, area) =>
    {
        Carve(canvas, area, 40);
        const float corner = 30, approximateStep = 34;
        var line = SKRect.Inflate(area, -12, -12);
        // Adjust the dashes, so that a whole number of them fits around the edge.
        var length = 2 * (line.Width + line.Height) - (8 - MathF.Tau) * corner;
        var step = length / MathF.Round(length / approximateStep);
        using var dashes = SKPathEffect.CreateDash([step * .55f, step * .45f], 0);
        using var paint = new SKPaint
        {
            IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 5, StrokeCap = SKStrokeCap.Round, Color = ColorScheme.Lilac.Top,
            PathEffect = dashes,
        };
        canvas.DrawRoundRect(line, corner, corner, paint);
    }) { Bleed = 8 };

    // Paints a recess that's dark at the top and has a lit lower lip.
    private static void Carve(SKCanvas canvas, SKRect area, float corner)
    {
        using var shape = Painters.Rounded(area, Math.Min(corner, area.Height / 2));
        Painters.Fill(canvas, shape, Painters.Vertical(area, new SKColor(0x26, 0x17, 0x57), new SKColor(0x35, 0x22, 0x76)));
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7))
        using (var shade = Painters.Pen(Palette.Night.WithAlpha(150), width: 14, blur))
        {
            canvas.Save();
            canvas.ClipPath(shape, antialias: true);
            canvas.Translate(0, 4);
            canvas.DrawPath(shape, shade);
            canvas.Restore();
        }
        using var lip = Painters.Vertical(area, SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(80));
        using var paint = Painters.Pen(lip, width: 3);
        canvas.DrawPath(shape, paint);
    }

    /// <summary>The medal for perks, which aren't used up.</summary>
    public static readonly Sprite Medal = new(static (canvas, area) =>
    {
        Paint(canvas, area, Pill, ColorScheme.Sun, 12);
        var middle = SKRect.Inflate(area, -14, -14);
        using var face = Painters.Rounded(middle, middle.Height / 2);
        Painters.Fill(canvas, face, Painters.Vertical(middle, ColorScheme.Panel.Bottom, ColorScheme.Lilac.Bottom));
        using var paint = Painters.Pen(ColorScheme.Sun.Edge, width: 5);
        canvas.DrawPath(face, paint);
    }) { Bleed = Shadow };

    /// <summary>Returns a cream speech bubble with a tail that points at the speaker.</summary>
    /// <param name="tail">The tip of the tail, relative to the centre of the bubble.</param>
    public static Sprite Bubble(SKPoint tail) => new((canvas, area) =>
    {
        using var body = Painters.Rounded(area, Math.Min(48, area.Height / 2));
        var side = tail.X > 0 ? area.Right - 8 : area.Left + 8;
        using var pointer = Shapes.Polygon(rounding: 7, new(side, area.MidY - 16), new(area.MidX + tail.X, area.MidY + tail.Y), new(side, area.MidY + 32));
        using var shape = body.Op(pointer, SKPathOp.Union);
        Paint(canvas, shape, ColorScheme.Cream, 8);
    }) { Bleed = 90 };

    /// <summary>A price tag with a hole for its string, for special offers.</summary>
    public static readonly Sprite SaleTag = new(static (canvas, area) =>
    {
        var pointWidth = area.Height * .42f;
        var quarter = area.Height * .26f;
        using var outline = Shapes.Polygon(
            rounding: 14, new(area.Left + pointWidth, area.Top), new(area.Right, area.Top), new(area.Right, area.Bottom), new(area.Left + pointWidth, area.Bottom),
            new(area.Left, area.Bottom - quarter), new(area.Left, area.Top + quarter));
        using var hole = Painters.Rounded(SKRect.Create(area.Left + pointWidth * .56f, area.MidY - 10, 20, 20), 10);
        using var shape = outline.Op(hole, SKPathOp.Difference);
        Paint(canvas, shape, ColorScheme.Opponent, 8);
    }) { Bleed = 40 };
}
