using SkiaSharp;
using Stagix;

namespace Gallery;

/// <summary>Saves a moment frame by frame as a single picture, because motion is easiest to judge side by side.</summary>
static class Film
{
    private const int Columns = 10;
    private const float Scale = .5f;

    /// <param name="frameInterval">The number of frames between two pictures. For example, 2 shows every second frame.</param>
    public static void Save(HeadlessHost host, string path, float seconds, int frameInterval)
    {
        var count = (int)MathF.Ceiling(seconds / HeadlessHost.FrameTime / frameInterval);
        var width = (int)(host.Stage.View.PixelWidth * Scale);
        var height = (int)(host.Stage.View.PixelHeight * Scale);
        using var surface = SKSurface.Create(new SKImageInfo(width * Math.Min(count, Columns), height * ((count + Columns - 1) / Columns)));
        using var font = new SKFont(SKTypeface.Default, 18);
        using var textPaint = new SKPaint { Color = SKColors.White };
        for (var i = 0; i < count; i++, host.Step(frameInterval))
        {
            using var picture = host.Picture();
            var cell = SKRect.Create(i % Columns * width, i / Columns * height, width, height);
            surface.Canvas.DrawImage(picture, cell, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            surface.Canvas.DrawText($"{i * frameInterval * HeadlessHost.FrameTime:0.00}", cell.Left + 4, cell.Bottom - 4, SKTextAlign.Left, font, textPaint);
        }
        using var film = surface.Snapshot();
        using var data = film.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }
}
