/*
 * Draws button icons from SVG path data in a square of 100, which is stretched to the area that is
 * painted. Each field passes its filled shapes, its lines or both to Icon, whose sprite paints the
 * shapes first and the lines over them. Both use one paint and one layer, so that they look like a
 * single piece with a common shadow.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Icons for buttons: bold, white and slightly shaded, so that they can be tinted.</summary>
public static class IconArt
{
    /// <summary>
    /// The circle's arc stops at 49.9 instead of 50, because an SVG arc that ends where it starts
    /// draws nothing. Closing the path bridges the gap. The digit lies inside the circle and so
    /// becomes a hole.
    /// </summary>
    public static readonly Sprite TakeOne = Icon("M50 33A31 31 0 1 1 49.9 33ZM46 47L36 53V62L45 58V81H56V47Z", "M32 22L50 9L68 22", width: 12);
    public static readonly Sprite Swap = Icon(lines: "M18 31H76M62 15L79 31L62 47M82 69H24M38 53L21 69L38 85", width: 13);
    public static readonly Sprite BackOne = Icon(lines: "M36 16L16 36L36 56M20 36H58A22 22 0 0 1 58 80H34", width: 15);
    public static readonly Sprite Burn = Icon("M54 5C56 25 83 37 83 63A33 33 0 0 1 17 63C17 48 26 41 30 27C37 31 40 38 41 44C50 35 56 22 54 5Z" +
        "M50 87A15 15 0 0 1 35 72C35 62 47 58 50 47C54 58 65 62 65 72A15 15 0 0 1 50 87Z");

    /// <summary>
    /// The neck must stay clear of the body, since an overlap would become a hole. Its nearest side
    /// is about 34 from the body's centre, and the body's radius is 29.
    /// </summary>
    public static readonly Sprite Bomb = Icon("M43 34A29 29 0 1 1 42.9 34ZM54 26L66 38L74 30L62 18Z", "M70 22C76 10 86 12 90 20", width: 8);
    public static readonly Sprite Vacuum = Icon("M50 38A12 12 0 1 1 49.9 38Z", "M50 8V26M40 18L50 28L60 18M50 92V74M40 82L50 72L60 82M8 50H26M18 40L28 50L18 60M92 50H74M82 40L72 50L82 60", width: 8);

    public static readonly Sprite Close = Icon(lines: "M26 26L74 74M74 26L26 74", width: 18);
    public static readonly Sprite Back = Icon(lines: "M60 20L32 50L60 80", width: 18);
    public static readonly Sprite Onward = Icon(lines: "M40 20L68 50L40 80", width: 18);
    public static readonly Sprite Arrow = Icon(lines: "M18 50H78M54 24L80 50L54 76", width: 17);
    public static readonly Sprite Pause = Icon(lines: "M34 24V76M66 24V76", width: 20);
    public static readonly Sprite Check = Icon(lines: "M20 54L41 74L80 29", width: 18);
    public static readonly Sprite Plus = Icon(lines: "M50 20V80M20 50H80", width: 20);
    /// <summary>
    /// Two half circles make the ring. At this width it covers radii from 14.5 to 29.5, so the
    /// teeth, which start at 28, grow out of it without a gap.
    /// </summary>
    public static readonly Sprite Settings = Icon(lines: "M28 50A22 22 0 1 1 72 50A22 22 0 1 1 28 50M50 22V14M50 78V86M22 50H14M78 50H86M30 30L24.5 24.5M70 70L75.5 75.5M70 30L75.5 24.5M30 70L24.5 75.5", width: 15);
    public static readonly Sprite Lock = Icon("M26 43H74A9 9 0 0 1 83 52V81A9 9 0 0 1 74 90H26A9 9 0 0 1 17 81V52A9 9 0 0 1 26 43ZM50 56A8 8 0 0 0 46 71V78H54V71A8 8 0 0 0 50 56Z", "M32 43V32A18 18 0 0 1 68 32V43", width: 12);

    /// <param name="fill">Filled shapes in a square of 100. A shape inside another one becomes a hole.</param>
    /// <param name="lines">Lines with round ends in the same square.</param>
    internal static Sprite Icon(string fill = "", string lines = "", float width = 16) => new((canvas, area) =>
    {
        // The shadow is measured in the area's own units, so the layer is opened before the canvas
        // is scaled. At a height of 100 the shadow falls 4.5 lower.
        using var shade = SKImageFilter.CreateDropShadow(0, area.Height * .045f, area.Height * .025f, area.Height * .025f, Palette.Night.WithAlpha(130));
        using var layer = new SKPaint { ImageFilter = shade };
        canvas.SaveLayer(layer);
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / 100, area.Height / 100);

        // The gradient runs from 10 to 95 in the icon's square, because the paint is used after
        // scaling. Line widths scale too: 16 becomes 8 in an area of 50.
        using var light = Painters.Vertical(new(0, 10, 0, 95), SKColors.White, SKColors.White, new SKColor(0xDC, 0xD6, 0xF2));
        using var paint = new SKPaint
        {
            IsAntialias = true, Shader = light, StrokeWidth = width, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
        };
        using var shapes = SKPath.ParseSvgPathData(fill);
        shapes.FillType = SKPathFillType.EvenOdd;
        canvas.DrawPath(shapes, paint);
        paint.Style = SKPaintStyle.Stroke;
        using var strokes = SKPath.ParseSvgPathData(lines);
        canvas.DrawPath(strokes, paint);
        // This ends the layer, which draws the shadow, and also undoes the move and the scaling.
        canvas.Restore();
    }) { Bleed = 12 };
}
