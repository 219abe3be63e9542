using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Layers behind the islands. Each ends at the height at which it begins, so that it can repeat.</summary>
static class Layers
{
    /// <param name="swell">How high the largest wave is; each further one is shorter and lower.</param>
    public static Func<float, float> Line(SKRect area, float height, float swell, params float[] shifts) =>
        x => area.Top + height + shifts.Select((shift, i) => swell / (i + 1) * MathF.Sin(((x - area.Left) / area.Width * (i + 1) + shift) * MathF.Tau)).Sum();

    /// <summary>A range of hills: its crest catches the light, its foot dissolves in mist.</summary>
    public static void Range(SKCanvas canvas, SKRect area, Func<float, float> line, SKColor crest, SKColor foot, float reach = 300)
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
        Painters.Fill(canvas, shape, Painters.Vertical(new(0, top, 0, top + reach), crest, foot));
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7);
        using var light = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 14, Color = crest.Toward(SKColors.White, .15f), MaskFilter = blur };
        canvas.DrawPath(shape, light);
        canvas.Restore();
    }

    public static void Sky(SKCanvas canvas, SKRect area, SKColor[] colours, float[] places)
    {
        using var sky = SKShader.CreateLinearGradient(new(0, area.Top), new(0, area.Bottom), colours, places, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = sky, IsDither = true };
        canvas.DrawRect(area, paint);
    }

    /// <summary>Stars in the upper part, fading downward.</summary>
    public static void Stars(SKCanvas canvas, SKRect area, int count, float reach)
    {
        var random = new System.Random(7);
        for (var i = 0; i < count; i++)
        {
            var x = random.NextSingle() * area.Width;
            var y = random.NextSingle() * area.Height * reach;
            var size = 1.2f + 2.2f * random.NextSingle();
            canvas.Dot(SKColors.White.WithAlpha((byte)(200 * random.NextSingle() * (1 - y / (area.Height * reach)))), x, y, size, size);
        }
    }

    /// <summary>Paints what may reach over the sides, so that it comes in again at the other one.</summary>
    public static void Around(SKCanvas canvas, SKRect area, Action<SKCanvas> paint)
    {
        for (var side = -1; side <= 1; side++)
        {
            canvas.Save();
            canvas.Translate(side * area.Width, 0);
            paint(canvas);
            canvas.Restore();
        }
    }

    /// <summary>Draws something small at a place of a layer.</summary>
    public static void Put(SKCanvas canvas, float x, float y, float scale, Action<SKCanvas> paint)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(scale);
        paint(canvas);
        canvas.Restore();
    }
}
