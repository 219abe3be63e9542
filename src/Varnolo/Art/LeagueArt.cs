using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The trophies from duels, and the shields of the leagues that players reach with them.</summary>
public static class LeagueArt
{
    private const int StepsPerLeague = 3;

    /// <summary>The colours of the leagues, from first to last: wood, silver, gold, emerald, amethyst.</summary>
    public static readonly ColorScheme[] ColorSchemes =
    [
        ColorScheme.Of(new(0xC9, 0x7A, 0x45)), ColorScheme.Of(new(0xB9, 0xC4, 0xDD)), ColorScheme.Sun, ColorScheme.Go, ColorScheme.Of(new(0xB0, 0x5C, 0xFF)),
    ];

    private static readonly SpriteSet<int> Badges = new(static step => Shapes.Square(100, canvas => PaintBadge(canvas, step)));

    private static readonly SpriteSet<ColorScheme> Roads = new(static colorScheme => new((canvas, area) =>
    {
        using var light = SKShader.CreateLinearGradient(
            new(area.Left, 0), new(area.Right, 0), [colorScheme.Edge, colorScheme.Top, colorScheme.Bottom, colorScheme.Edge], [0, .3f, .75f, 1],
            SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(area, paint);
    }));

    public static readonly Sprite Trophy = Shapes.Square(100, static canvas =>
    {
        using var handles = SKPath.ParseSvgPathData("M30 22H14V32C14 46 24 52 34 52M70 22H86V32C86 46 76 52 66 52");
        using var paint = new SKPaint
        {
            IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 15, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round,
            Color = ColorScheme.Sun.Edge,
        };
        canvas.DrawPath(handles, paint);
        paint.StrokeWidth = 8;
        paint.Color = ColorScheme.Sun.Top;
        canvas.DrawPath(handles, paint);
        using var stem = SKPath.ParseSvgPathData("M44 58H56L60 78H72V90H28V78H40Z");
        SlabArt.Paint(canvas, stem, ColorScheme.Sun, depth: 5);
        using var cup = SKPath.ParseSvgPathData("M26 10H74V36C74 54 64 64 50 64C36 64 26 54 26 36Z");
        SlabArt.Paint(canvas, cup, ColorScheme.Sun, depth: 5);
        using var star = Painters.Star(new(50, 34), radius: 15, points: 5, waist: .54f);
        using var engraving = Painters.Brush(ColorScheme.Sun.Edge);
        canvas.DrawPath(star, engraving);
    });

    /// <summary>Returns the shield of a step. Its colour shows the league, and its stars the step within the league.</summary>
    /// <param name="step">Counted from 1.</param>
    public static Sprite Badge(int step) => Badges[Math.Clamp(step, 1, ColorSchemes.Length * StepsPerLeague)];

    /// <summary>Returns the colours of a step's league.</summary>
    /// <param name="step">Counted from 1.</param>
    public static ColorScheme GetColorScheme(int step) => ColorSchemes[Math.Clamp((step - 1) / StepsPerLeague, 0, ColorSchemes.Length - 1)];

    /// <summary>Returns a piece of road that leads upwards. Stacked pieces join seamlessly.</summary>
    public static Sprite Road(ColorScheme colorScheme) => Roads[colorScheme];

    private static void PaintBadge(SKCanvas canvas, int step)
    {
        var colorScheme = GetColorScheme(step);
        var stars = (step - 1) % StepsPerLeague + 1;
        using var shield = SKPath.ParseSvgPathData("M50 4Q70 14 90 14V50C90 74 70 90 50 97C30 90 10 74 10 50V14Q30 14 50 4Z");
        SlabArt.Paint(canvas, shield, colorScheme, depth: 6);
        using var field = SKPath.ParseSvgPathData("M50 15Q66 22 80 23V50C80 67 65 79 50 85C35 79 20 67 20 50V23Q34 22 50 15Z");
        using var fieldPaint = Painters.Brush(colorScheme.Edge.WithAlpha(190));
        canvas.DrawPath(field, fieldPaint);
        var radius = stars == 1 ? 22 : 13;
        for (var i = 0; i < stars; i++)
        {
            // The middle one of three stars is higher.
            var isRaised = stars == 3 && i == 1;
            var centre = new SKPoint(50 + (i - (stars - 1) / 2f) * 20, isRaised ? 40 : 50);
            using var star = Painters.Star(centre, radius, points: 5, waist: .54f);
            using var paint = Painters.Brush(SKColors.White);
            canvas.DrawPath(star, paint);
        }
    }
}
