using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Painters for the layers behind the islands. Both ends of each layer are at the same height, so that it can repeat.</summary>
static class Layers
{
    /// <summary>Returns the height of a wavy line at each x.</summary>
    /// <param name="swell">The height of the largest wave. Each additional wave is shorter and lower.</param>
    /// <param name="shifts">Where each wave starts, as a fraction of its length. There are as many waves as shifts.</param>
    public static Func<float, float> Line(SKRect area, float height, float swell, float[] shifts)
    {
        return x => area.Top + height + shifts.Select((shift, i) => GetWave(x, i + 1, shift)).Sum();

        // The first wave is as long as the area, the second one half as long, and so on.
        float GetWave(float x, int number, float shift) =>
            swell / number * MathF.Sin(((x - area.Left) / area.Width * number + shift) * MathF.Tau);
    }

    /// <summary>Paints a range of hills with a lit crest. Their colour changes towards the bottom.</summary>
    public static void Range(SKCanvas canvas, SKRect area, Func<float, float> line, SKColor crest, SKColor bottom, float gradientHeight = 300)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(area.Left - 48, area.Bottom + 48);
        var top = area.Bottom;
        for (var x = area.Left - 48; x <= area.Right + 48; x += 6)
        {
            builder.LineTo(x, line(x));
            top = Math.Min(top, line(x));
        }
        builder.LineTo(area.Right + 48, area.Bottom + 48);
        builder.Close();
        using var shape = builder.Detach();
        Painters.Fill(canvas, shape, Painters.Vertical(new(0, top, 0, top + gradientHeight), crest, bottom));
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7);
        using var light = Painters.Pen(crest.Toward(SKColors.White, .15f), width: 14, blur);
        canvas.DrawPath(shape, light);
        canvas.Restore();
    }

    public static void Sky(SKCanvas canvas, SKRect area, SKColor[] colours, float[] positions)
    {
        using var sky = SKShader.CreateLinearGradient(new(0, area.Top), new(0, area.Bottom), colours, positions, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = sky, IsDither = true };
        canvas.DrawRect(area, paint);
    }

    /// <summary>Paints stars in the upper part of the area. They fade out towards the bottom.</summary>
    public static void Stars(SKCanvas canvas, SKRect area, int count, float heightFraction)
    {
        var random = new System.Random(7);
        for (var i = 0; i < count; i++)
        {
            var x = random.NextSingle() * area.Width;
            var y = random.NextSingle() * area.Height * heightFraction;
            var size = 1.2f + 2.2f * random.NextSingle();
            var brightness = 1 - y / (area.Height * heightFraction);
            canvas.Dot(SKColors.White.WithAlpha((byte)(200 * random.NextSingle() * brightness)), x, y, size, size);
        }
    }

    /// <summary>Paints an object that may extend beyond one side of a layer, so that it continues on the other side.</summary>
    public static void PaintAcrossSeam(SKCanvas canvas, SKRect area, Action<SKCanvas> paint)
    {
        for (var side = -1; side <= 1; side++)
        {
            canvas.Save();
            canvas.Translate(side * area.Width, 0);
            paint(canvas);
            canvas.Restore();
        }
    }

    /// <summary>Paints a small object at a position in a layer.</summary>
    public static void Put(SKCanvas canvas, float x, float y, float scale, Action<SKCanvas> paint)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(scale);
        paint(canvas);
        canvas.Restore();
    }
}
