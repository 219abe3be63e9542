using SkiaSharp;
using Stagix;

namespace Gallery;

/// <summary>Saves a moment frame by frame as a single picture, because motion is easiest to judge side by side.</summary>
static class Film
{
    private const int Columns = 10;
    private const float Scale = .5f;

    /// <param name="every">Shows only every second frame if this is 2, every third if it is 3.</param>
    public static void Save(HeadlessHost host, string path, float seconds, int every)
    {
        var count = (int)MathF.Ceiling(seconds / HeadlessHost.FrameTime / every);
        var width = (int)(host.Stage.View.PixelWidth * Scale);
        var height = (int)(host.Stage.View.PixelHeight * Scale);
        using var surface = SKSurface.Create(new SKImageInfo(width * Math.Min(count, Columns), height * ((count + Columns - 1) / Columns)));
        using var font = new SKFont(SKTypeface.Default, 18);
        using var ink = new SKPaint { Color = SKColors.White };
        for (var i = 0; i < count; i++, host.Step(every))
        {
            using var picture = host.Picture();
            var place = SKRect.Create(i % Columns * width, i / Columns * height, width, height);
            surface.Canvas.DrawImage(picture, place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            surface.Canvas.DrawText($"{i * every * HeadlessHost.FrameTime:0.00}", place.Left + 4, place.Bottom - 4, SKTextAlign.Left, font, ink);
        }
        using var film = surface.Snapshot();
        using var data = film.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }
}
