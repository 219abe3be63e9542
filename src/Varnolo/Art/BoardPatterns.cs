using SkiaSharp;

namespace Varnolo.Art;

/// <summary>What is grown, veined or painted on a board's face.</summary>
internal static class BoardPatterns
{
    /// <summary>Long, slightly wavering lines of many strengths, as growth rings look when a board is cut along the trunk.</summary>
    public static void Grain(SKCanvas canvas, SKRect area)
    {
        var random = new System.Random(11);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        for (var x = area.Left + 10; x < area.Right; x += 9 + 26 * random.NextSingle())
        {
            paint.StrokeWidth = 1.5f + 4 * random.NextSingle();
            paint.Color = new SKColor(0x8E, 0x4B, 0x18, (byte)(18 + 36 * random.NextSingle()));
            using var builder = new SKPathBuilder();
            var (phase, sway) = (random.NextSingle() * MathF.Tau, 2 + 7 * random.NextSingle());
            builder.MoveTo(x, area.Top);
            for (var y = area.Top; y <= area.Bottom + 20; y += 20)
                builder.LineTo(x + sway * MathF.Sin(phase + y / 260) + sway * .4f * MathF.Sin(phase + y / 90), y);
            using var line = builder.Detach();
            canvas.DrawPath(line, paint);
        }
    }

    /// <summary>Pale veins that wander, branch and thin out, over soft clouds in the stone.</summary>
    public static void Veins(SKCanvas canvas, SKRect area)
    {
        var random = new System.Random(23);
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 60))
        using (var cloud = new SKPaint { IsAntialias = true, MaskFilter = blur })
            for (var i = 0; i < 14; i++)
            {
                cloud.Color = i % 3 == 0 ? new(0x8A, 0x6C, 0xC8, 46) : new(0x14, 0x10, 0x38, 70);
                canvas.DrawCircle(area.Left + area.Width * random.NextSingle(), area.Top + area.Height * random.NextSingle(), 60 + 120 * random.NextSingle(), cloud);
            }
        for (var i = 0; i < 9; i++)
            Vein(canvas, random, new(area.Left + area.Width * random.NextSingle(), area.Top + area.Height * random.NextSingle()), .9f + .5f * random.NextSingle(), 6.5f, 26);
    }

    /// <summary>Little flowers, leaves and dots by a steady hand, with a band around all.</summary>
    public static void Paint(SKCanvas canvas, SKRect area)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 9, Color = Palette.Opponent.WithAlpha(210) };
        canvas.DrawRoundRect(SKRect.Inflate(area, -26, -26), 128, 128, paint);
        paint.Style = SKPaintStyle.Fill;

        var random = new System.Random(4);
        (float X, float Y)[] places = [(.5f, .22f), (.5f, .338f), (.5f, .455f), (.5f, .572f), (.5f, .688f), (.5f, .804f)];
        for (var i = 0; i < places.Length; i++)
        {
            var place = new SKPoint(area.Left + area.Width * places[i].X, area.Top + area.Height * places[i].Y);
            if (i % 2 == 0) Flower(canvas, place, 21, Palette.Stones[(i + 1) % 6], random.NextSingle() * 60);
            else Leaves(canvas, place, 25);
        }
    }

    private static void Vein(SKCanvas canvas, System.Random random, SKPoint at, float direction, float width, int steps)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round };
        for (var i = 0; i < steps; i++)
        {
            direction += (random.NextSingle() - .5f) * .75f;
            var next = at + new SKPoint(MathF.Cos(direction) * 42, MathF.Sin(direction) * 42);
            var strength = 1 - i / (float)steps;
            paint.StrokeWidth = Math.Max(.8f, width * strength * (.5f + .5f * random.NextSingle()));
            paint.Color = new SKColor(0xE4, 0xE0, 0xFF, (byte)(26 + 70 * strength));
            canvas.DrawLine(at, next, paint);
            if (width > 2 && random.Next(6) == 0) Vein(canvas, random, next, direction + (random.Next(2) == 0 ? .9f : -.9f), width * .45f, steps / 2);
            at = next;
        }
    }

    private static void Flower(SKCanvas canvas, SKPoint centre, float size, SKColor colour, float turn)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = colour };
        for (var petal = 0; petal < 6; petal++)
        {
            canvas.Save();
            canvas.RotateDegrees(turn + petal * 60, centre.X, centre.Y);
            canvas.DrawOval(centre.X, centre.Y - size * .72f, size * .42f, size * .56f, paint);
            canvas.Restore();
        }
        paint.Color = Palette.Sun;
        canvas.DrawCircle(centre, size * .38f, paint);
    }

    private static void Leaves(SKCanvas canvas, SKPoint centre, float size)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = Palette.Go.Toward(Palette.Night, .12f) };
        foreach (var turn in new[] { -52f, 0, 52 })
        {
            canvas.Save();
            canvas.RotateDegrees(turn, centre.X, centre.Y + size * .6f);
            canvas.DrawOval(centre.X, centre.Y - size * .2f, size * .2f, size * .62f, paint);
            canvas.Restore();
        }
    }
}
