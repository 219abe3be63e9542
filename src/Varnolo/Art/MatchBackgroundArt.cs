using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>An out-of-focus evening landscape. It's the background of a match, where nothing may be sharper than the board.</summary>
static class MatchBackgroundArt
{
    /// <summary>The landscape is painted this much smaller and then enlarged. That is as fast as drawing a plain sky, and the blur hides it.</summary>
    private const float ShrinkFactor = 4;

    // Tints that darken the landscape, mostly at the top, where there is text beside the board.
    private static readonly SKColor[] EveningTints = [new(0x7C, 0x72, 0xB0), new(0xB8, 0xAC, 0xDC), new(0x98, 0x8E, 0xC6)];
    private static readonly float[] EveningPositions = [.32f, .62f, 1];

    public static Sprite Of(Landscape landscape) => new((canvas, area) =>
    {
        // A background that is shown for the first time has no size before its first layout.
        if (area.Width <= 0 || area.Height <= 0) return;
        using var smallImage = PaintSmall(landscape.Backdrops, area.Size);
        var enlarged = SKMatrix.CreateScale(area.Width / smallImage.Width, area.Height / smallImage.Height);
        using var landscapeShader = smallImage.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear), enlarged);
        var tints = Array.ConvertAll(EveningTints, colour => SKColors.White.Toward(colour, landscape.Daylight));
        using var shade = SKShader.CreateLinearGradient(default, new(0, area.Height), tints, EveningPositions, SKShaderTileMode.Clamp);
        // Multiply in the shader, because darkening the sky in a second step causes banding.
        using var evening = SKShader.CreateCompose(landscapeShader, shade, SKBlendMode.Multiply);
        using var paint = new SKPaint { Shader = evening, IsDither = true };
        canvas.DrawRect(area, paint);
    }) { IsOpaque = true };

    private static SKImage PaintSmall(Backdrop[] layers, SKSize size)
    {
        var width = (int)MathF.Ceiling(size.Width / ShrinkFactor);
        var height = (int)MathF.Ceiling(size.Height / ShrinkFactor);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        var canvas = surface.Canvas;
        canvas.Scale(width / size.Width, height / size.Height);
        foreach (var layer in layers) PaintLayer(canvas, layer, size);

        // Draw the blurred picture over the sharp one, so that the edges stay opaque.
        using var sharp = surface.Snapshot();
        using var blur = SKImageFilter.CreateBlur(1, 1, SKShaderTileMode.Clamp, null);
        using var soft = new SKPaint { ImageFilter = blur };
        canvas.ResetMatrix();
        canvas.DrawImage(sharp, 0, 0, SKSamplingOptions.Default, soft);
        return surface.Snapshot();
    }

    /// <summary>Repeats a layer side by side to fill the width. The board hides the seam.</summary>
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
