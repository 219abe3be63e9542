using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Items that players win, collect and spend. They're solid and glossy, and are never tinted.</summary>
public static class TreasureArt
{
    public static readonly Sprite Star = Solid(Palette.Sun, static centre => Painters.Star(centre, radius: 44, points: 5, waist: .56f));

    /// <summary>A star that the player hasn't won yet.</summary>
    public static readonly Sprite EmptyStar = Solid(
        new(0x5A, 0x47, 0x92), static centre => Painters.Star(centre, radius: 44, points: 5, waist: .56f), gloss: 40);

    /// <summary>Shown where three stars have merged into one.</summary>
    public static readonly Sprite TripleStar = Engrave(Star, digit: "M42 39C46 35 58 36 58 43C58 48 53 50 48 50C54 50 60 52 60 57C60 66 47 67 41 62");

    /// <summary>Shown instead of three stars if the level was won brilliantly. It's worth four.</summary>
    public static readonly Sprite SuperbStar = Engrave(
        Crown(Solid(new(0xB0, 0x5C, 0xFF), static centre => Painters.Star(centre, radius: 45, points: 5, waist: .66f))),
        digit: "M55 65V37L38 56H62");

    /// <summary>Shown instead of three stars if the level was won perfectly. It's worth five.</summary>
    public static readonly Sprite PerfectStar = Engrave(
        Crown(Solid(Palette.Opponent, static centre => Painters.Star(centre, radius: 46, points: 10, waist: .78f))),
        digit: "M58 37H44L43 49C52 46 59 49 59 56C59 65 49 67 41 63");

    public static readonly Sprite Heart = Solid(Palette.Opponent, static centre => Painters.Heart(centre, 38));

    /// <summary>The icon for temporarily unlimited lives.</summary>
    public static readonly Sprite EndlessHeart = new(static (canvas, area) =>
    {
        Heart.PaintOn(canvas, area);
        var iconArea = SKRect.Inflate(area, -area.Width * .21f, -area.Height * .21f);
        iconArea.Offset(0, -area.Height * .04f);
        MenuIcons.Endless.PaintOn(canvas, iconArea);
    }) { Bleed = 14 };

    public static readonly Sprite Coin = Solid(
        Palette.Sun, static centre => Painters.Rounded(SKRect.Create(centre.X - 38, centre.Y - 38, 76, 76), 38),
        stamp: static centre => Painters.Star(centre, radius: 23, points: 5, waist: .54f));

    /// <summary>The icon for a winning streak.</summary>
    public static readonly Sprite Flame = Solid(
        new(0xFF, 0x7E, 0x3A),
        static _ => SKPath.ParseSvgPathData("M55 8C57 28 82 40 82 62A32 27 0 0 1 18 62C18 48 27 42 31 28C38 32 41 39 42 45C50 36 56 24 55 8Z"),
        stamp: static _ => SKPath.ParseSvgPathData("M51 48C53 58 63 62 63 72A13 11 0 0 1 37 72C37 64 43 62 45 55C48 57 49 59 49 61C51 57 52 53 51 48Z"));

    /// <summary>The icon for the top places in a ranking.</summary>
    public static readonly Sprite Cup = Solid(Palette.Sun, static _ =>
    {
        using var parts = SKPath.ParseSvgPathData(
            "M34 10H66Q72 10 72 16V32C72 50 62 60 50 60C38 60 28 50 28 32V16Q28 10 34 10ZM44 56H56V78H44ZM36 74H64Q70 74 70 80V86H30V80Q30 74 36 74Z" +
            "M30 16V25H18C19 34 25 40 34 42V50C20 48 11 40 9 25Q8 16 16 16ZM70 16H84Q92 16 91 25C89 40 80 48 66 50V42C75 40 81 34 82 25H70Z");
        return parts.Simplify();
    }, stamp: static _ => Painters.Star(new(50, 33), radius: 16, points: 5, waist: .54f));

    /// <summary>Puts a golden star on top of another picture.</summary>
    private static Sprite Crown(Sprite background) => new((canvas, area) =>
    {
        background.PaintOn(canvas, area);
        Star.PaintOn(canvas, SKRect.Inflate(area, -area.Width * .1f, -area.Height * .1f));
    }) { Bleed = 14 };

    /// <summary>Engraves a star with the number of stars that it's worth.</summary>
    /// <param name="digit">SVG path data for lines in a square of 100.</param>
    private static Sprite Engrave(Sprite star, string digit) => Shapes.Square(100, canvas =>
    {
        star.PaintOn(canvas, new(0, 0, 100, 100));
        // The lower edge of the engraving catches the light.
        canvas.Translate(0, 1.5f);
        canvas.Stroke(SKColors.White.WithAlpha(130), digit, width: 8);
        canvas.Translate(0, -1.5f);
        canvas.Stroke(BoardTypography.Caption.Color, digit, width: 8);
    }, bleed: 14);

    /// <param name="shape">Returns the outline on a canvas of 100 × 100.</param>
    /// <param name="stamp">The shape that's pressed into the face.</param>
    private static Sprite Solid(SKColor colour, Func<SKPoint, SKPath> shape, byte gloss = 150, Func<SKPoint, SKPath>? stamp = null) => new((canvas, area) =>
    {
        canvas.Save();
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / 100, area.Height / 100);
        var face = new SKRect(0, 8, 100, 90);
        using var rounding = SKPathEffect.CreateCorner(12);
        using var outline = shape(new(50, 50));

        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5))
        using (var shadow = new SKPaint { IsAntialias = true, Color = Palette.Night.WithAlpha(120), MaskFilter = blur, PathEffect = rounding })
        {
            canvas.Translate(0, 9);
            canvas.DrawPath(outline, shadow);
            canvas.Translate(0, -9);
        }

        // The darker edge surrounds the shape and is thicker at the bottom.
        var edge = colour.Shaded(.4f);
        using (var side = new SKPaint
        {
            IsAntialias = true, Color = edge, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = 12, StrokeJoin = SKStrokeJoin.Round,
            PathEffect = rounding,
        })
            // Copies of the outline, each slightly lower than the one before, form the edge.
            for (var offset = 0f; offset <= 5; offset += 1.25f)
            {
                canvas.Translate(0, offset);
                canvas.DrawPath(outline, side);
                canvas.Translate(0, -offset);
            }

        using var body = Painters.Vertical(face, colour.Toward(SKColors.White, .45f), colour, colour.Shaded(.12f));
        using var paint = new SKPaint { IsAntialias = true, Shader = body, PathEffect = rounding };
        canvas.DrawPath(outline, paint);
        if (stamp != null)
        {
            using var mark = stamp(new(50, 50));
            using var softening = SKPathEffect.CreateCorner(5);
            using var engraving = new SKPaint { IsAntialias = true, Color = edge, PathEffect = softening };
            canvas.DrawPath(mark, engraving);
        }

        // A highlight on the upper half, with a curved lower edge.
        using var upperHalf = new SKRoundRect(new(-2, -18, 102, 46), 52, 32);
        canvas.ClipRoundRect(upperHalf, antialias: true);
        using var light = Painters.Vertical(new(0, 8, 0, 48), SKColors.White.WithAlpha(gloss), SKColors.White.WithAlpha((byte)(gloss / 5)));
        using var shine = new SKPaint { IsAntialias = true, Shader = light, PathEffect = rounding };
        canvas.DrawPath(outline, shine);
        canvas.Restore();
    }) { Bleed = 14 };
}
