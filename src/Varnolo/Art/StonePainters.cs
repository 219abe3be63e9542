using SkiaSharp;

namespace Varnolo.Art;

/// <summary>What stones can be made of. All are lit from above, like everything here, and keep bold shapes: on the board they are small.</summary>
internal static class StonePainters
{
    /// <summary>Satin all over, with a breath of other colours along the edge.</summary>
    public static void Pearl(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        Ball(canvas, centre, radius, colour.Toward(SKColors.White, .75f), colour, colour.Toward(Palette.Night, .42f));
        using var sheen = SKShader.CreateSweepGradient(centre,
            [new(0xFF, 0xB8, 0xD8, 90), new(0xB8, 0xE8, 0xFF, 90), new(0xFF, 0xF2, 0xB8, 60), new(0xD0, 0xB8, 0xFF, 90), new(0xFF, 0xB8, 0xD8, 90)]);
        using var rim = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = radius * .22f, Shader = sheen };
        canvas.DrawCircle(centre, radius * .84f, rim);
        Shine(canvas, centre, radius * .8f, 200);
    }

    /// <summary>A striped sweet under a clear glaze.</summary>
    public static void Candy(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        const int stripes = 5;
        const float twist = 1.15f;
        Ball(canvas, centre, radius, SKColors.White, new(0xFF, 0xF4, 0xEC), new(0xE6, 0xCF, 0xD2));
        using var paint = new SKPaint { IsAntialias = true, Color = colour };
        canvas.Save();
        using (var ball = new SKPathBuilder())
        {
            ball.AddCircle(centre.X, centre.Y, radius);
            using var shape = ball.Detach();
            canvas.ClipPath(shape, antialias: true);
        }
        for (var i = 0; i < stripes; i++)
        {
            // Each stripe is a wedge whose two edges bend the same way.
            var (from, to) = (MathF.Tau * i / stripes, MathF.Tau * (i + .52f) / stripes);
            using var builder = new SKPathBuilder();
            builder.MoveTo(centre);
            for (var step = 1; step <= 10; step++) builder.LineTo(Around(centre, radius * 1.05f * step / 10, from + twist * step / 10));
            for (var step = 10; step >= 1; step--) builder.LineTo(Around(centre, radius * 1.05f * step / 10, to + twist * step / 10));
            builder.Close();
            using var stripe = builder.Detach();
            canvas.DrawPath(stripe, paint);
        }
        canvas.Restore();
        using var shade = Painters.Round(centre - new SKPoint(0, radius * .35f), radius * 1.45f, SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(0), Palette.Night.WithAlpha(150));
        using var depth = new SKPaint { IsAntialias = true, Shader = shade };
        canvas.DrawCircle(centre, radius, depth);
        Shine(canvas, centre, radius, 235);
    }

    /// <summary>A turned disc: light runs around it in bands, and a bevel catches it once more.</summary>
    public static void Metal(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        var (light, dark) = (colour.Toward(SKColors.White, .7f), colour.Toward(Palette.Night, .5f));
        Ball(canvas, centre, radius, colour, colour.Toward(Palette.Night, .3f), dark);
        using var bands = SKShader.CreateSweepGradient(centre, [dark, light, colour, dark, colour, light, colour, dark], [0, .12f, .25f, .4f, .55f, .68f, .82f, 1]);
        using var paint = new SKPaint { IsAntialias = true, Shader = bands };
        canvas.Save();
        canvas.RotateDegrees(-70, centre.X, centre.Y);
        canvas.DrawCircle(centre, radius * .76f, paint);
        canvas.Restore();
        using var edge = Painters.Vertical(SKRect.Create(centre.X - radius, centre.Y - radius, radius * 2, radius * 2), light, dark);
        using var bevel = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = radius * .16f, Shader = edge };
        canvas.DrawCircle(centre, radius * .85f, bevel);
    }

    /// <summary>A piece of the night sky with one bright star in it.</summary>
    public static void Night(SKCanvas canvas, SKPoint centre, float radius, SKColor star)
    {
        var sky = star.Toward(new(0x3A, 0x30, 0x96), .74f);
        Ball(canvas, centre, radius, sky.Toward(star, .5f), sky, sky.Toward(Palette.Night, .55f));
        using (var halo = Painters.Round(centre, radius * .85f, star.WithAlpha(170), star.WithAlpha(0)))
        using (var glow = new SKPaint { IsAntialias = true, Shader = halo })
            canvas.DrawCircle(centre, radius * .85f, glow);

        using var builder = new SKPathBuilder();
        for (var i = 0; i < 10; i++)
        {
            var point = Around(centre, radius * (i % 2 == 0 ? .62f : .27f), MathF.Tau * i / 10 - MathF.PI / 2);
            if (i == 0) builder.MoveTo(point);
            else builder.LineTo(point);
        }
        builder.Close();
        using var shape = builder.Detach();
        using var paint = new SKPaint { IsAntialias = true, Color = star.Toward(SKColors.White, .25f), PathEffect = SKPathEffect.CreateCorner(radius * .12f) };
        canvas.DrawPath(shape, paint);
        Shine(canvas, centre, radius, 120);
    }

    /// <summary>Worn smooth by water: matte, speckled, never quite round.</summary>
    public static void Pebble(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        var random = new System.Random(colour.Red * 256 + colour.Green);
        var turn = random.Next(360);
        canvas.Save();
        canvas.RotateDegrees(turn, centre.X, centre.Y);
        canvas.Scale(1, .9f, centre.X, centre.Y);
        canvas.RotateDegrees(-turn, centre.X, centre.Y);
        Ball(canvas, centre, radius, colour.Toward(SKColors.White, .35f), colour, colour.Toward(Palette.Night, .45f));
        using var paint = new SKPaint { IsAntialias = true };
        for (var i = 0; i < 16; i++)
        {
            paint.Color = (i % 2 == 0 ? SKColors.White : Palette.Night).WithAlpha(110);
            canvas.DrawCircle(Around(centre, radius * .82f * MathF.Sqrt(random.NextSingle()), MathF.Tau * random.NextSingle()), radius * (.05f + .07f * random.NextSingle()), paint);
        }
        canvas.Restore();
    }

    private static void Ball(SKCanvas canvas, SKPoint centre, float radius, SKColor light, SKColor body, SKColor shade)
    {
        using var shader = Painters.Round(centre - new SKPoint(radius * .25f, radius * .4f), radius * 1.5f, light, body, shade);
        using var paint = new SKPaint { IsAntialias = true, Shader = shader };
        canvas.DrawCircle(centre, radius, paint);
    }

    private static void Shine(SKCanvas canvas, SKPoint centre, float radius, byte strength)
    {
        var area = SKRect.Create(centre.X - radius * .5f, centre.Y - radius * .78f, radius, radius * .52f);
        using var light = Painters.Vertical(area, SKColors.White.WithAlpha(strength), SKColors.White.WithAlpha(10));
        using var paint = new SKPaint { IsAntialias = true, Shader = light };
        canvas.Save();
        canvas.RotateDegrees(-22, centre.X, centre.Y);
        canvas.DrawOval(area, paint);
        canvas.Restore();
    }

    private static SKPoint Around(SKPoint centre, float distance, float angle) =>
        centre + new SKPoint(MathF.Cos(angle) * distance, MathF.Sin(angle) * distance);
}
