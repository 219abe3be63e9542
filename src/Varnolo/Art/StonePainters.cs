using SkiaSharp;

namespace Varnolo.Art;

/// <summary>The materials for stones. All are lit from above and have bold shapes, because they're small on the board.</summary>
internal static class StonePainters
{
    // The positions of the colours reflected by a metal ball: sky, horizon and ground, from top to bottom.
    private static readonly float[] MetalBands = [.23f, .36f, .50f, .61f, .66f, .76f, .92f, 1];

    // The positions and sizes of one, two and three stars, as fractions of the stone's radius.
    private static readonly (float X, float Y, float Size)[][] Constellations =
    [
        [(0, .06f, .66f)],
        [(-.26f, .18f, .46f), (.38f, -.2f, .34f)],
        [(-.36f, .24f, .34f), (.38f, .2f, .34f), (0, -.28f, .34f)],
    ];

    /// <summary>Paints a soft glow from within, with a sheen in a second colour and no hard highlight.</summary>
    public static void Pearl(SKCanvas canvas, SKPoint centre, float radius, (SKColor Colour, SKColor Sheen) look)
    {
        var (colour, sheen) = look;
        using var body = SKShader.CreateRadialGradient(centre + new SKPoint(-radius * .28f, -radius * .36f), radius * 1.45f,
            [colour.Toward(SKColors.White, .75f), colour, colour.Toward(Palette.Night, .42f), colour.Toward(sheen, .5f)], [0, .42f, .86f, 1], SKShaderTileMode.Clamp);
        Disc(canvas, centre, radius, body);
        using var glow = Painters.Round(centre + new SKPoint(radius * .25f, radius * .5f), radius * .62f, sheen.WithAlpha(200), sheen.WithAlpha(0));
        Disc(canvas, centre, radius * .96f, glow);
        using var light = Painters.Round(
            centre + new SKPoint(-radius * .28f, -radius * .4f), radius * .42f, SKColors.White, SKColors.White.WithAlpha(190), SKColors.White.WithAlpha(0));
        Disc(canvas, centre, radius * .96f, light);
    }

    /// <summary>Paints a swirl of two colours under a clear glaze.</summary>
    public static void Candy(SKCanvas canvas, SKPoint centre, float radius, (SKColor Swirl, SKColor Background) look)
    {
        using var paint = Painters.Brush(look.Background);
        canvas.DrawCircle(centre, radius, paint);

        canvas.Save();
        using (var ball = Ball(centre, radius)) canvas.ClipPath(ball, antialias: true);
        paint.Color = look.Swirl;
        using var swirl = Swirl(centre, radius * 1.2f, arms: 4, twist: 1.7f);
        canvas.DrawPath(swirl, paint);
        canvas.Restore();

        using var shade = SKShader.CreateRadialGradient(centre - new SKPoint(0, radius * .25f), radius * 1.3f,
            [Palette.Night.WithAlpha(0), Palette.Night.WithAlpha(10), Palette.Night.WithAlpha(150)], [0, .6f, 1], SKShaderTileMode.Clamp);
        Disc(canvas, centre, radius, shade);
        Painters.Shine(canvas, centre, radius, strength: 225);
    }

    /// <summary>Paints a polished ball that reflects a bright sky, a dark horizon and pale ground.</summary>
    public static void Metal(SKCanvas canvas, SKPoint centre, float radius, SKColor metal)
    {
        var bright = metal.Toward(SKColors.White, .85f);
        var dark = metal.Toward(Palette.Night, .3f).Shaded(.6f);

        // Rings around a point far above look like the reflected bands on a ball, which sag in the middle.
        using var mirror = SKShader.CreateRadialGradient(centre + new SKPoint(-radius * .35f, -radius * 1.6f), radius * 2.65f,
            [metal.Shaded(.2f), bright, metal.Toward(SKColors.White, .2f), metal, dark, metal.Shaded(.45f), metal.Toward(SKColors.White, .45f), bright], MetalBands, SKShaderTileMode.Clamp);
        Disc(canvas, centre, radius, mirror);
        using var edge = SKShader.CreateRadialGradient(centre, radius, [dark.WithAlpha(0), dark.WithAlpha(170)], [.76f, 1], SKShaderTileMode.Clamp);
        Disc(canvas, centre, radius, edge);
        using var spark = Painters.Round(centre + new SKPoint(-radius * .3f, -radius * .45f), radius * .34f, SKColors.White, SKColors.White.WithAlpha(0));
        Disc(canvas, centre, radius, spark);
    }

    /// <summary>Paints a piece of night sky with one to three bright stars.</summary>
    public static void Night(SKCanvas canvas, SKPoint centre, float radius, (SKColor Sky, SKColor Star, int Stars) look)
    {
        var (sky, star, stars) = look;
        using var body = Painters.Round(
            centre - new SKPoint(radius * .2f, radius * .3f), radius * 1.5f, sky.Toward(star, .22f), sky, sky.Toward(Palette.Night, .6f));
        Disc(canvas, centre, radius, body);
        using var atmosphere = SKShader.CreateRadialGradient(
            centre, radius, [sky.WithAlpha(0), sky.Toward(SKColors.White, .5f).WithAlpha(190)], [.84f, 1], SKShaderTileMode.Clamp);
        Disc(canvas, centre, radius, atmosphere);
        Painters.Shine(canvas, centre, radius, strength: 110);

        using var rounding = SKPathEffect.CreateCorner(radius * .1f);
        using var paint = new SKPaint { IsAntialias = true, Color = star, PathEffect = rounding };
        foreach (var (x, y, size) in Constellations[stars - 1])
        {
            var position = centre + new SKPoint(x * radius, y * radius);
            using var halo = Painters.Round(position, radius * size * 1.2f, star.WithAlpha(70), star.WithAlpha(0));
            Disc(canvas, centre, radius, halo);
            using var shape = Painters.Star(position, radius * size, points: 5, waist: .48f);
            canvas.DrawPath(shape, paint);
        }
    }

    /// <summary>Paints a stone smoothed by water: matte, speckled and never perfectly round.</summary>
    public static void Pebble(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        var random = new System.Random(colour.Red * 256 + colour.Green);
        var degrees = random.Next(360);
        canvas.Save();
        // Flatten the stone a little in a random direction.
        canvas.RotateDegrees(degrees, centre.X, centre.Y);
        canvas.Scale(1, .92f, centre.X, centre.Y);
        canvas.RotateDegrees(-degrees, centre.X, centre.Y);
        using var body = Painters.Round(
            centre - new SKPoint(radius * .2f, radius * .5f), radius * 1.6f, colour.Toward(SKColors.White, .4f), colour, colour.Toward(Palette.Night, .5f));
        Disc(canvas, centre, radius, body);

        using var paint = new SKPaint { IsAntialias = true };
        for (var i = 0; i < 14; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * random.NextSingle());
            var distance = radius * .82f * MathF.Sqrt(random.NextSingle());
            paint.Color = i % 3 == 0 ? SKColors.White.WithAlpha(130) : colour.Toward(Palette.Night, .6f).WithAlpha(130);
            canvas.DrawCircle(centre.X + cos * distance, centre.Y + sin * distance, radius * (.05f + .07f * random.NextSingle()), paint);
        }
        canvas.Restore();
    }

    /// <summary>Paints a cut gem, whose facets all reflect the light differently.</summary>
    public static void Jewel(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        // The facets meet at these distances from the centre, as fractions of the radius. At the top and the rim, the gem has eight corners, numbered
        // clockwise. At the middle, it has eight more between them: corner 2.5 is between the corners 2 and 3.
        const int sides = 8;
        const float top = .56f, middle = .74f, rim = .98f;
        var bright = colour.Toward(SKColors.White, .75f);
        var dark = colour.Shaded(.85f);
        using (var setting = Painters.Brush(dark)) canvas.DrawCircle(centre, radius, setting);
        using var paint = new SKPaint { IsAntialias = true };
        for (var i = 0; i < sides; i++)
        {
            var (topCorner, nextTopCorner) = (At(i, top), At(i + 1, top));
            var (previousMiddleCorner, middleCorner) = (At(i - .5f, middle), At(i + .5f, middle));
            var (rimCorner, halfwayAlongRim, nextRimCorner) = (At(i, rim), At(i + .5f, rim), At(i + 1, rim));
            // A triangle at a side of the top
            PaintFacet(i + .5f, glint: .5f, topCorner, nextTopCorner, middleCorner);
            // A kite from a corner of the top to the rim
            PaintFacet(i, glint: .1f, topCorner, middleCorner, rimCorner, previousMiddleCorner);
            // Two triangles between this kite and the next one
            PaintFacet(i + .25f, glint: .75f, middleCorner, rimCorner, halfwayAlongRim);
            PaintFacet(i + .75f, glint: -.35f, middleCorner, halfwayAlongRim, nextRimCorner);
        }
        using var topFacet = Shapes.Polygon([.. Enumerable.Range(0, sides).Select(i => At(i, top))]);
        var towardsCorner = new SKPoint(radius * .4f, radius * .5f);
        Painters.Fill(canvas, topFacet, SKShader.CreateLinearGradient(centre - towardsCorner, centre + towardsCorner,
            [bright, colour.Toward(SKColors.White, .3f), colour, colour.Shaded(.45f), colour.Toward(SKColors.White, .35f)], [0, .3f, .32f, .7f, 1], SKShaderTileMode.Clamp));

        // Paints a facet that faces a certain corner. Those that face the light are the brightest. The glint makes neighbouring facets differ.
        void PaintFacet(float facedCorner, float glint, params SKPoint[] corners)
        {
            // Light comes from the upper left.
            const float litCorner = -.75f;
            var light = .5f * MathF.Cos((facedCorner - litCorner) * MathF.Tau / sides) + .35f * glint;
            paint.Color = light > 0 ? colour.Toward(bright, Math.Min(1, light * 1.5f)) : colour.Toward(dark, Math.Min(1, -light * 1.5f));
            using var facet = Shapes.Polygon(corners);
            canvas.DrawPath(facet, paint);
        }

        SKPoint At(float corner, float distance)
        {
            // Corner 0 is half a side to the right of the top, so that the gem has a horizontal side there.
            var angle = (corner + .5f) * MathF.Tau / sides;
            var (sin, cos) = MathF.SinCos(angle);
            return centre + new SKPoint(sin * distance * radius, -cos * distance * radius);
        }
    }

    private static void Disc(SKCanvas canvas, SKPoint centre, float radius, SKShader shader)
    {
        using var paint = Painters.Brush(shader);
        canvas.DrawCircle(centre, radius, paint);
    }

    private static SKPath Ball(SKPoint centre, float radius) =>
        Painters.Rounded(SKRect.Create(centre.X - radius, centre.Y - radius, radius * 2, radius * 2), radius);

    /// <summary>Returns wedges whose two edges curve in the same direction.</summary>
    private static SKPath Swirl(SKPoint centre, float radius, int arms, float twist)
    {
        const int steps = 16;
        using var builder = new SKPathBuilder();
        for (var arm = 0; arm < arms; arm++)
        {
            var startAngle = arm * MathF.Tau / arms;
            builder.MoveTo(centre);
            for (var i = 1; i <= steps; i++) builder.LineTo(At(startAngle, i));
            for (var i = steps; i > 0; i--) builder.LineTo(At(startAngle + MathF.PI / arms, i));
            builder.Close();
        }
        return builder.Detach();

        SKPoint At(float angle, int step)
        {
            var progress = step / (float)steps;
            var (sin, cos) = MathF.SinCos(angle + progress * twist);
            return centre + new SKPoint(cos * progress * radius, sin * progress * radius);
        }
    }
}
