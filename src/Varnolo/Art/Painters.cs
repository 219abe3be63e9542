using SkiaSharp;

namespace Varnolo.Art;

/// <summary>
/// Painting functions shared by all art. Light comes from above: every solid object has a bright upper rim, a darker
/// edge below and a soft shadow.
/// </summary>
public static class Painters
{
    /// <summary>Returns a paint that fills shapes.</summary>
    public static SKPaint Brush(SKColor colour, SKMaskFilter? blur = null) => new() { IsAntialias = true, Color = colour, MaskFilter = blur };

    /// <inheritdoc cref="Brush(SKColor, SKMaskFilter?)"/>
    public static SKPaint Brush(SKShader shader, SKMaskFilter? blur = null) => new() { IsAntialias = true, Shader = shader, MaskFilter = blur };

    /// <summary>Returns a paint that draws lines.</summary>
    public static SKPaint Pen(SKColor colour, float width, SKMaskFilter? blur = null) =>
        new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width, Color = colour, MaskFilter = blur };

    /// <inheritdoc cref="Pen(SKColor, float, SKMaskFilter?)"/>
    public static SKPaint Pen(SKShader shader, float width) =>
        new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width, Shader = shader };

    /// <summary>Paints a soft shadow below a shape. Everything that can be tapped or moved has one.</summary>
    public static void Shadow(SKCanvas canvas, SKPath shape, float drop, float softness, byte strength = 120)
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, softness);
        using var paint = Brush(Palette.Night.WithAlpha(strength), blur);
        canvas.Save();
        canvas.Translate(0, drop);
        canvas.DrawPath(shape, paint);
        canvas.Restore();
    }

    /// <summary>Paints a glass stone: a shaded body, light gathered at the bottom, and one tilted highlight.</summary>
    public static void Stone(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        using var paint = new SKPaint { IsAntialias = true };
        using var body = Round(centre + new SKPoint(radius * .15f, radius * .35f), radius * 1.25f,
            colour.Toward(SKColors.White, .35f), colour, colour.Shaded(.6f));
        paint.Shader = body;
        canvas.DrawCircle(centre, radius, paint);

        using var glow = Round(centre + new SKPoint(0, radius * .55f), radius * .7f,
            colour.Toward(SKColors.White, .7f).WithAlpha(170), SKColors.White.WithAlpha(0));
        paint.Shader = glow;
        canvas.DrawCircle(centre, radius * .94f, paint);

        Shine(canvas, centre, radius);
    }

    /// <summary>Paints the tilted highlight of round, polished objects.</summary>
    public static void Shine(SKCanvas canvas, SKPoint centre, float radius, byte strength = 235)
    {
        var shine = SKRect.Create(centre.X - radius * .5f, centre.Y - radius * .76f, radius, radius * .56f);
        using var light = Vertical(shine, SKColors.White.WithAlpha(strength), SKColors.White.WithAlpha((byte)(strength / 12)));
        using var paint = Brush(light);
        canvas.Save();
        canvas.RotateDegrees(-22, centre.X, centre.Y);
        canvas.DrawOval(shine, paint);
        canvas.Restore();
    }

    /// <summary>Paints irregular, natural-looking patches of one colour.</summary>
    /// <param name="patchSize">The approximate size of a patch.</param>
    public static void Clouds(SKCanvas canvas, SKRect area, SKSize patchSize, SKColor colour, float strength, float seed)
    {
        using var noise = SKShader.CreatePerlinNoiseFractalNoise(1 / patchSize.Width, 1 / patchSize.Height, 3, seed);
        // Every pixel has the same colour. Its opacity comes from one channel of the noise, which averages 0.5. Pixels below 0.4 are transparent.
        using var filter = CreateNoiseFilter(colour, 2 * strength, -.8f * strength);
        using var paint = new SKPaint { Shader = noise, ColorFilter = filter };

        // Noise is smooth but slow to paint, so paint only a dozen points per patch and scale the result up.
        var stepX = Math.Max(1, patchSize.Width / 12);
        var stepY = Math.Max(1, patchSize.Height / 12);
        using var coarse = SKSurface.Create(new SKImageInfo((int)(area.Width / stepX) + 2, (int)(area.Height / stepY) + 2));
        coarse.Canvas.Scale(1 / stepX, 1 / stepY);
        coarse.Canvas.DrawPaint(paint);
        using var image = coarse.Snapshot();
        canvas.DrawImage(image, SKRect.Create(area.Left, area.Top, image.Width * stepX, image.Height * stepY), new SKSamplingOptions(SKFilterMode.Linear));
    }

    /// <summary>Paints a net of wavy lines, like sunlight on the bottom of shallow water.</summary>
    /// <param name="holeSize">The approximate size of the holes in the net.</param>
    /// <param name="width">The width of the lines as a fraction of the holes.</param>
    public static void Web(SKCanvas canvas, SKRect area, SKSize holeSize, SKColor colour, float width, float seed, SKPoint shift = default)
    {
        using var noise = SKShader.CreatePerlinNoiseFractalNoise(.5f / holeSize.Width, .5f / holeSize.Height, 2, seed);
        using var noiseFilter = CreateNoiseFilter(colour, 1, 0);
        using var lineFilter = CreateLineFilter(colour.Alpha, width);
        // The inner filter is applied first.
        using var filter = SKColorFilter.CreateCompose(outer: lineFilter, inner: noiseFilter);
        using var paint = new SKPaint { Shader = noise, ColorFilter = filter };
        using var coarse = SKSurface.Create(new SKImageInfo((int)(area.Width / 2) + 2, (int)(area.Height / 2) + 2));
        coarse.Canvas.Scale(.5f);
        coarse.Canvas.DrawPaint(paint);
        using var image = coarse.Snapshot();
        canvas.DrawImage(
            image, SKRect.Create(area.Left + shift.X, area.Top + shift.Y, image.Width * 2, image.Height * 2), new SKSamplingOptions(SKFilterMode.Linear));
    }

    /// <summary>Returns a filter that gives all pixels the same colour, with an opacity of noise * factor + offset.</summary>
    private static SKColorFilter CreateNoiseFilter(SKColor colour, float factor, float offset) => SKColorFilter.CreateColorMatrix(
    [
        0, 0, 0, 0, colour.Red / 255f,
        0, 0, 0, 0, colour.Green / 255f,
        0, 0, 0, 0, colour.Blue / 255f,
        factor, 0, 0, 0, offset,
    ]);

    /// <summary>Returns a filter that leaves only lines where the opacity crosses its middle value. They fade out at both sides.</summary>
    private static SKColorFilter CreateLineFilter(byte maxAlpha, float width)
    {
        const float middle = 127.5f, sharpness = 1.6f;
        var alphas = new byte[256];
        for (var i = 0; i < alphas.Length; i++)
        {
            var closeness = Math.Max(0, 1 - Math.Abs(i - middle) / (255 * width));
            alphas[i] = (byte)(maxAlpha * MathF.Pow(closeness, sharpness));
        }
        byte[] unchanged = [.. Enumerable.Range(0, 256).Select(static value => (byte)value)];
        return SKColorFilter.CreateTable(alphas, unchanged, unchanged, unchanged);
    }

    /// <summary>
    /// Paints a pit carved into something solid: dark at the top, lighter below, with a shadowed inner edge and a lit lower lip.
    /// </summary>
    public static void Hollow(SKCanvas canvas, SKRect pit, float corner, HollowColours colours)
    {
        using var shape = Rounded(pit, corner);
        Fill(canvas, shape, Vertical(pit, colours.Top, colours.Bottom));

        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 14);
        using var shade = Pen(colours.Shade, 30, blur);
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        canvas.Translate(0, 8);
        canvas.DrawPath(shape, shade);
        canvas.Restore();

        using var lip = Vertical(pit, colours.Lip.WithAlpha(0), colours.Lip.WithAlpha(210));
        using var paint = Pen(lip, 5);
        canvas.DrawPath(shape, paint);
    }

    /// <summary>Paints a thin line of light just inside an edge, fading towards the bottom.</summary>
    public static void Rim(SKCanvas canvas, SKRect face, float corner, float width, SKColor top, SKColor bottom)
    {
        using var light = Vertical(face, top, bottom);
        using var paint = Pen(light, width);
        var inset = SKRect.Inflate(face, -width, -width);
        canvas.DrawRoundRect(inset, corner - width, corner - width, paint);
    }

    /// <summary>Fills a shape, and disposes the shader.</summary>
    public static void Fill(SKCanvas canvas, SKPath shape, SKShader shader)
    {
        using (shader)
        using (var paint = Brush(shader))
            canvas.DrawPath(shape, paint);
    }

    /// <summary>
    /// Fills a shape with a gradient between two opaque colours, row by row. That's ten times as fast as a shader and looks the same.
    /// </summary>
    public static void Fill(SKCanvas canvas, SKPath shape, SKColor top, SKColor bottom)
    {
        var matrix = canvas.TotalMatrix;
        if (matrix.SkewX != 0 || matrix.SkewY != 0 || matrix.ScaleY <= 0)
        {
            Fill(canvas, shape, Vertical(shape.Bounds, top, bottom));
            return;
        }
        using var paint = new SKPaint();
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        // Draw in pixels, because a row is one pixel high.
        canvas.ResetMatrix();
        var area = matrix.MapRect(shape.Bounds);
        for (var row = MathF.Floor(area.Top); row < area.Bottom; row++)
        {
            paint.Color = top.Toward(bottom, Math.Clamp((row + .5f - area.Top) / area.Height, 0, 1));
            canvas.DrawRect(area.Left - 1, row, area.Width + 2, 1, paint);
        }
        canvas.Restore();
    }

    public static SKPath Rounded(SKRect area, float corner)
    {
        using var builder = new SKPathBuilder();
        builder.AddRoundRect(area, corner, corner, SKPathDirection.Clockwise);
        return builder.Detach();
    }

    /// <param name="waist">The distance of the inner corners from the centre, as a fraction of the radius.</param>
    public static SKPath Star(SKPoint centre, float radius, int points, float waist)
    {
        var corners = new SKPoint[points * 2];
        for (var i = 0; i < corners.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / points);
            var distance = i % 2 == 0 ? radius : radius * waist;
            corners[i] = centre + new SKPoint(sin * distance, -cos * distance);
        }
        return Shapes.Polygon(corners);
    }

    /// <param name="radius">Half the width of the heart.</param>
    public static SKPath Heart(SKPoint centre, float radius)
    {
        using var builder = new SKPathBuilder();
        var x = centre.X;
        var y = centre.Y;
        builder.MoveTo(x, y - radius * .48f);
        builder.CubicTo(x + radius * .2f, y - radius * 1.05f, x + radius, y - radius * 1.05f, x + radius, y - radius * .28f);
        builder.CubicTo(x + radius, y + radius * .3f, x + radius * .35f, y + radius * .6f, x, y + radius * .95f);
        builder.CubicTo(x - radius * .35f, y + radius * .6f, x - radius, y + radius * .3f, x - radius, y - radius * .28f);
        builder.CubicTo(x - radius, y - radius * 1.05f, x - radius * .2f, y - radius * 1.05f, x, y - radius * .48f);
        builder.Close();
        return builder.Detach();
    }

    public static SKShader Vertical(SKRect area, params SKColor[] colours) =>
        SKShader.CreateLinearGradient(new(0, area.Top), new(0, area.Bottom), colours, SKShaderTileMode.Clamp);

    public static SKShader Round(SKPoint centre, float radius, params SKColor[] colours) =>
        SKShader.CreateRadialGradient(centre, radius, colours, SKShaderTileMode.Clamp);
}

/// <summary>The colours inside a pit that's carved into a board.</summary>
public sealed record HollowColours(SKColor Top, SKColor Bottom, SKColor Shade, SKColor Lip)
{
    public static readonly HollowColours Wood =
        new(Top: new(0x5A, 0x29, 0x0C), Bottom: new(0x8A, 0x4A, 0x1C), Shade: new(0x2B, 0x0F, 0x02, 190), Lip: new(0xFF, 0xD7, 0x9A));
}
