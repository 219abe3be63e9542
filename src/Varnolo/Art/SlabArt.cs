using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// The two surfaces that all menus are made of: what can be pressed or taken stands out as a slab; what only holds
/// something is carved in as a socket.
/// </summary>
public static class SlabArt
{
    public const float Pill = float.PositiveInfinity;

    /// <summary>How far the shadow of what stands out reaches.</summary>
    public const float Shadow = 72;

    private static readonly SpriteSet<(Coat Coat, float Corner, float Depth)> Slabs = new(static look =>
        new((canvas, area) => Paint(canvas, area, look.Corner, look.Coat, look.Depth)) { Bleed = Shadow });

    private static readonly SpriteSet<(Coat Coat, float Corner, float Depth)> Sweets = new(static look =>
        new((canvas, area) => PaintSweet(canvas, area, look.Corner, look.Coat, look.Depth)) { Bleed = Shadow });

    /// <summary>A panel, card, button or badge.</summary>
    /// <param name="corner">At most half the height, so that infinity makes a pill.</param>
    /// <param name="depth">16 for a panel and the main button, 12 for cards and tiles, 8 for buttons, 6 for badges.</param>
    public static Sprite Slab(Coat coat, float corner, float depth) => Slabs[(coat, corner, depth)];

    /// <summary>What one plays with is glossy like sweets: level stones and boosts.</summary>
    public static Sprite Sweet(Coat coat, float corner, float depth) => Sweets[(coat, corner, depth)];

    private static void PaintSweet(SKCanvas canvas, SKRect area, float corner, Coat coat, float depth)
    {
        Paint(canvas, area, corner, coat, depth);
        using var face = Painters.Rounded(area, corner);
        canvas.ClipPath(face, antialias: true);
        using var light = Painters.Vertical(area, SKColors.White.WithAlpha(96), SKColors.White.WithAlpha(16));
        using var gloss = new SKPaint { IsAntialias = true, Shader = light };
        canvas.DrawOval(area.MidX, area.Top + area.Height * .12f, area.Width * .62f, area.Height * .34f, gloss);
    }

    public static void Paint(SKCanvas canvas, SKRect area, float corner, Coat coat, float depth)
    {
        using var shape = Painters.Rounded(area, Math.Min(corner, Math.Min(area.Width, area.Height) / 2));
        Paint(canvas, shape, coat, depth);
    }

    /// <summary>A slab of any outline: a soft shadow, an edge in the coat's own shade, a face lit from above, a thin rim of light.</summary>
    public static void Paint(SKCanvas canvas, SKPath shape, Coat coat, float depth)
    {
        Painters.Shadow(canvas, shape, depth + 10, 14);
        using (var edge = new SKPaint { IsAntialias = true, Color = coat.Edge })
            for (var down = depth; down > 0; down -= 2)
            {
                canvas.Translate(0, down);
                canvas.DrawPath(shape, edge);
                canvas.Translate(0, -down);
            }
        var area = shape.Bounds;
        Painters.Fill(canvas, shape, coat.Top, coat.Foot);

        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        var reach = Math.Min(area.Height, 200);
        using var light = Painters.Vertical(new(0, area.Top, 0, area.Top + reach), SKColors.White.WithAlpha(120), SKColors.White.WithAlpha(0));
        using var rim = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 9, Shader = light };
        canvas.DrawPath(shape, rim);
        canvas.Restore();
    }

    /// <summary>A shade over everything behind a popup.</summary>
    public static readonly Sprite Shade = new(static (canvas, area) =>
    {
        using var paint = new SKPaint { Color = Palette.Night.WithAlpha(190) };
        canvas.DrawRect(area, paint);
    });

    /// <summary>A place where something lies.</summary>
    public static readonly Sprite Socket = new(static (canvas, area) => Carve(canvas, area, 40)) { Bleed = 8 };

    /// <summary>The same for a line or two on a small sign.</summary>
    public static readonly Sprite SmallSocket = new(static (canvas, area) => Carve(canvas, area, 24)) { Bleed = 8 };

    /// <summary>A socket in which something slides or fills up: tabs, switches, bars.</summary>
    public static readonly Sprite Groove = new(static (canvas, area) => Carve(canvas, area, Pill)) { Bleed = 8 };

    /// <summary>A socket that waits for something of the player's: its edge is a row of dashes.</summary>
    public static readonly Sprite Waiting = new(static (canvas, area) =>
    {
        Carve(canvas, area, 40);
        var line = SKRect.Inflate(area, -12, -12);
        var length = 2 * (line.Width + line.Height) - (8 - MathF.Tau) * 30;
        var step = length / MathF.Round(length / 34);
        using var dashes = SKPathEffect.CreateDash([step * .55f, step * .45f], 0);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 5, StrokeCap = SKStrokeCap.Round, Color = Coat.Lilac.Top, PathEffect = dashes };
        canvas.DrawRoundRect(line, 30, 30, paint);
    }) { Bleed = 8 };

    // Dark above, with a lit lower lip.
    private static void Carve(SKCanvas canvas, SKRect area, float corner)
    {
        using var shape = Painters.Rounded(area, Math.Min(corner, area.Height / 2));
        Painters.Fill(canvas, shape, Painters.Vertical(area, new SKColor(0x26, 0x17, 0x57), new SKColor(0x35, 0x22, 0x76)));
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7))
        using (var shade = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 14, Color = Palette.Night.WithAlpha(150), MaskFilter = blur })
        {
            canvas.Save();
            canvas.ClipPath(shape, antialias: true);
            canvas.Translate(0, 4);
            canvas.DrawPath(shape, shade);
            canvas.Restore();
        }
        using var lip = Painters.Vertical(area, SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(80));
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 3, Shader = lip };
        canvas.DrawPath(shape, paint);
    }

    /// <summary>A perk is a medal: it is kept and not used up.</summary>
    public static readonly Sprite Medal = new(static (canvas, area) =>
    {
        Paint(canvas, area, Pill, Coat.Sun, 12);
        var middle = SKRect.Inflate(area, -14, -14);
        using var face = Painters.Rounded(middle, middle.Height / 2);
        Painters.Fill(canvas, face, Painters.Vertical(middle, Coat.Panel.Foot, Coat.Lilac.Foot));
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 5, Color = Coat.Sun.Edge };
        canvas.DrawPath(face, paint);
    }) { Bleed = Shadow };

    /// <summary>What somebody says: cream, with a tail that points at the speaker.</summary>
    /// <param name="tail">Its tip, seen from the middle of the bubble.</param>
    public static Sprite Bubble(SKPoint tail) => new((canvas, area) =>
    {
        using var body = Painters.Rounded(area, Math.Min(48, area.Height / 2));
        var side = tail.X > 0 ? area.Right - 8 : area.Left + 8;
        using var pointer = Shapes.Polygon(7, new(side, area.MidY - 16), new(area.MidX + tail.X, area.MidY + tail.Y), new(side, area.MidY + 32));
        using var shape = body.Op(pointer, SKPathOp.Union);
        Paint(canvas, shape, Coat.Cream, 8);
    }) { Bleed = 90 };

    /// <summary>A price tag with a hole for its string, for what is cheaper today. It hangs a little askew.</summary>
    public static readonly Sprite SaleTag = new(static (canvas, area) =>
    {
        var point = area.Height * .42f;
        var quarter = area.Height * .26f;
        using var outline = Shapes.Polygon(14, new(area.Left + point, area.Top), new(area.Right, area.Top), new(area.Right, area.Bottom), new(area.Left + point, area.Bottom), new(area.Left, area.Bottom - quarter), new(area.Left, area.Top + quarter));
        using var hole = Painters.Rounded(SKRect.Create(area.Left + point * .56f, area.MidY - 10, 20, 20), 10);
        using var shape = outline.Op(hole, SKPathOp.Difference);
        Paint(canvas, shape, Coat.Opponent, 8);
    }) { Bleed = 40 };
}
