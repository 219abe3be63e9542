using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>A landscape in the evening, out of focus: it stands behind a match, where nothing may be clearer than the board.</summary>
static class CalmArt
{
    /// <summary>It is painted so much smaller than it is shown: what is soft anyway then takes no longer than a plain sky.</summary>
    private const float Softness = 4;

    // Darkest above, where words stand beside the board.
    private static readonly SKColor[] Evening = [new(0x7C, 0x72, 0xB0), new(0xB8, 0xAC, 0xDC), new(0x98, 0x8E, 0xC6)];
    private static readonly float[] EveningAt = [.32f, .62f, 1];

    public static Sprite Of(Landscape landscape) => new((canvas, area) =>
    {
        using var land = PaintSmall(landscape.Backdrops, area.Size);
        var enlarged = SKMatrix.CreateScale(area.Width / land.Width, area.Height / land.Height);
        using var day = land.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear), enlarged);
        var light = Array.ConvertAll(Evening, colour => SKColors.White.Toward(colour, landscape.Daylight));
        using var shade = SKShader.CreateLinearGradient(default, new(0, area.Height), light, EveningAt, SKShaderTileMode.Clamp);
        // Both at once: a sky that is darkened afterwards shows steps.
        using var evening = SKShader.CreateCompose(day, shade, SKBlendMode.Multiply);
        using var paint = new SKPaint { Shader = evening, IsDither = true };
        canvas.DrawRect(area, paint);
    }) { IsOpaque = true };

    private static SKImage PaintSmall(Backdrop[] layers, SKSize size)
    {
        var width = (int)MathF.Ceiling(size.Width / Softness);
        var height = (int)MathF.Ceiling(size.Height / Softness);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        var canvas = surface.Canvas;
        canvas.Scale(width / size.Width, height / size.Height);
        foreach (var layer in layers) PaintLayer(canvas, layer, size);

        // Over itself, so that it stays opaque up to its edges.
        using var sharp = surface.Snapshot();
        using var blur = SKImageFilter.CreateBlur(1, 1, SKShaderTileMode.Clamp, null);
        using var soft = new SKPaint { ImageFilter = blur };
        canvas.ResetMatrix();
        canvas.DrawImage(sharp, 0, 0, SKSamplingOptions.Default, soft);
        return surface.Snapshot();
    }

    /// <summary>Side by side, as often as there is room. Where two meet, the board hides it.</summary>
    private static void PaintLayer(SKCanvas canvas, Backdrop layer, SKSize size)
    {
        var area = new SKRect(0, 0, Landscape.Period, layer.Height > 0 ? layer.Height : size.Height);
        for (var x = size.Width / 2 % Landscape.Period - Landscape.Period; x < size.Width; x += Landscape.Period)
        {
            canvas.Save();
            canvas.Translate(x, size.Height - area.Height);
            canvas.ClipRect(area);
            layer.Sprite.PaintOn(canvas, area);
            canvas.Restore();
        }
    }
}
