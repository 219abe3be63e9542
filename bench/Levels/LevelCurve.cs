/*
 * Paints a chart of win rates as a PNG, with the level on the horizontal axis and the percentage
 * on the vertical one. Paint works from back to front: chapter bands, grid lines, curves, then the
 * dots for bosses, so later shapes cover earlier ones. Its local functions X and Y turn levels and
 * percentages into pixels, and the others draw with them on the shared canvas.
 */
using SkiaSharp;
using Varnolo.Art;

namespace Bench.Levels;

/// <summary>Draws how often each model player wins, level by level.</summary>
static class LevelCurve
{
    private const int Width = 1800, Height = 900, Left = 90, Right = 40, Top = 130, Bottom = 130, LevelsPerChapter = 10, SmoothingRadius = 4;

    private static readonly SKColor Ink = new(0x3A, 0x2C, 0x5A), Paper = new(0xFB, 0xF8, 0xFF), Band = new(0xEC, 0xE4, 0xFA);
    /// <summary>
    /// The index is the player's index in ModelPlayer.People and in the rows' Players, so the order
    /// must match theirs. The length also decides how many curves are drawn.
    /// </summary>
    private static readonly SKColor[] Colors = [Palette.Player, Palette.Opponent, Palette.Go.Shaded(.1f)];

    /// <summary>
    /// The number of names sets the range of the chart: 20 chapters of 10 levels make 200 levels.
    /// Another name stretches the axis and lets in more rows.
    /// </summary>
    private static readonly string[] Chapters =
    [
        "first steps", "burn", "swap", "back one", "no captures", "heavy ends", "short turns", "many stones", "empty middles", "sprint",
        "few + ends", "ends + clock", "many + gaps", "one move", "clock + many", "gaps + rich", "few + clock", "ends + gaps", "many + rich", "masters",
    ];

    public static void Paint(IReadOnlyList<LevelRow> all, string path)
    {
        LevelRow[] rows = [.. all.Where(static row => row.Level.Number <= Chapters.Length * LevelsPerChapter)];
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        using var face = SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "Fonts/OpenSans-SemiBold.ttf"));
        var canvas = surface.Canvas;
        canvas.Clear(Paper);
        Write("How often a level is won, in percent", Left, 54, 34, Ink);
        for (var i = 0; i < Chapters.Length; i++)
        {
            // The bands begin and end halfway between two levels, so the first one reaches from .5
            // to 10.5 and encloses levels 1 to 10.
            if (i % 2 == 0) Fill(X(i * LevelsPerChapter + .5f), Y(100), X((i + 1) * LevelsPerChapter + .5f), Y(0), Band);
            var middle = X((i + .5f) * LevelsPerChapter + .5f);
            // A chapter is just 83.5 pixels wide, so neighbouring names are written at two heights
            // to keep them from running into each other.
            Write(Chapters[i], middle, Height - Bottom + (i % 2 == 0 ? 64 : 92), 17, Ink, SKTextAlign.Center);
            Write($"{(i + 1) * LevelsPerChapter}", X((i + 1) * LevelsPerChapter), Height - Bottom + 32, 18, Ink, SKTextAlign.Center);
        }
        for (var share = 0; share <= 100; share += 20)
        {
            Line([new(Left, Y(share)), new(Width - Right, Y(share))], Ink.WithAlpha(40), 1.5f);
            Write($"{share}", Left - 14, Y(share) + 7, 20, Ink, SKTextAlign.Right);
        }

        // The levels are designed for the usual player, so draw that curve level by level. The others are only for comparison, so smooth them.
        for (var player = 0; player < Colors.Length; player++)
        {
            // Index 1 is the usual player. The dots for bosses use the same colour and unsmoothed
            // values, so they belong to this curve.
            var isUsual = player == 1;
            var wins = Array.ConvertAll(rows, row => row.Players[player].Wins);
            Line(
                [.. rows.Select((row, i) => new SKPoint(X(row.Level.Number), Y((float)(isUsual ? wins[i] : Smooth(wins, i)))))],
                Colors[player].WithAlpha(isUsual ? (byte)255 : (byte)190),
                isUsual ? 4 : 3);
            var x = 1160 + player * 200;
            Line([new(x, 46), new(x + 34, 46)], Colors[player], isUsual ? 8 : 5);
            Write(ModelPlayer.People[player].Name, x + 44, 54, 22, Ink);
        }
        foreach (var boss in rows.Where(static row => row.Level.IsBoss))
        {
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
            // The white disc is 3 pixels larger than the coloured one drawn over it, which leaves
            // a ring that sets the dot off from the curve.
            canvas.DrawCircle(X(boss.Level.Number), Y((float)boss.Usual.Wins), 11, paint);
            paint.Color = Colors[1];
            canvas.DrawCircle(X(boss.Level.Number), Y((float)boss.Usual.Wins), 8, paint);
        }
        Write("Rings mark bosses. The levels are designed for the usual player.", Left, 90, 20, Ink.WithAlpha(170));
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(path, data.ToArray());

        // Each level is centred in its own slot, hence the half. Level .5 lies on the left edge at
        // 90 and level 200.5 on the right edge at 1760.
        float X(float level) => Left + (level - .5f) / (Chapters.Length * LevelsPerChapter) * (Width - Left - Right);
        // Pixels count downwards, so higher shares get smaller values: 0 % is at 770, 50 % at 450
        // and 100 % at 130.
        float Y(float share) => Height - Bottom - share / 100 * (Height - Top - Bottom);

        void Write(string text, float x, float y, float size, SKColor color, SKTextAlign align = SKTextAlign.Left)
        {
            using var font = new SKFont(face, size);
            using var paint = new SKPaint { IsAntialias = true, Color = color };
            canvas.DrawText(text, x, y, align, font, paint);
        }

        void Fill(float left, float top, float right, float bottom, SKColor color)
        {
            using var paint = new SKPaint { Color = color };
            canvas.DrawRect(new(left, top, right, bottom), paint);
        }

        void Line(SKPoint[] points, SKColor color, float width)
        {
            using var paint = new SKPaint
            {
                IsAntialias = true,
                Style = SKPaintStyle.Stroke,
                StrokeJoin = SKStrokeJoin.Round,
                StrokeCap = SKStrokeCap.Round,
                StrokeWidth = width,
                Color = color,
            };
            using var builder = new SKPathBuilder();
            builder.AddPoly(points, false);
            using var path = builder.Detach();
            canvas.DrawPath(path, paint);
        }
    }

    /// <summary>
    /// Averages up to nine neighbouring values. The window is cut off at both ends instead of being
    /// padded, so index 0 averages just the values 0 to 4. It counts rows, not level numbers.
    /// </summary>
    private static double Smooth(double[] values, int index)
    {
        var from = Math.Max(0, index - SmoothingRadius);
        var to = Math.Min(values.Length, index + SmoothingRadius + 1);
        return values[from..to].Average();
    }
}
