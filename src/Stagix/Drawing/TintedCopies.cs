using SkiaSharp;

namespace Stagix;

/// <summary>
/// Pictures in the colours in which they are shown. Colouring one costs several times as much as copying it, in every
/// frame; so what keeps its colour is coloured once, and kept only as long as somebody shows it.
/// </summary>
internal sealed class TintedCopies : IDisposable
{
    private const int FramesToForget = 90;

    private sealed class Copy
    {
        public SKImage? Image;
        public int FirstFrame, LastFrame;
    }

    private readonly Dictionary<(SKImage Image, uint Tint), Copy> _copies = [];
    private readonly SKPaint _paint = new();
    private int _frame;

    public void BeginFrame()
    {
        if (++_frame % FramesToForget != 0) return;
        foreach (var (key, copy) in _copies)
        {
            if (_frame - copy.LastFrame < FramesToForget) continue;
            copy.Image?.Dispose();
            _copies.Remove(key);
        }
    }

    /// <summary>The picture in its colour; null in its first frame, since the next one may show it in another.</summary>
    public SKImage? Find(SKImage image, SKColor tint, SKColorFilter filter)
    {
        if (!_copies.TryGetValue((image, (uint)tint), out var copy)) _copies[(image, (uint)tint)] = copy = new() { FirstFrame = _frame };
        copy.LastFrame = _frame;
        return copy.FirstFrame == _frame ? null : copy.Image ??= Paint(image, filter);
    }

    public void Dispose()
    {
        foreach (var copy in _copies.Values) copy.Image?.Dispose();
        _copies.Clear();
        _paint.Dispose();
    }

    private SKImage Paint(SKImage image, SKColorFilter filter)
    {
        using var surface = SKSurface.Create(new SKImageInfo(image.Width, image.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Clear();
        _paint.ColorFilter = filter;
        surface.Canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, _paint);
        return surface.Snapshot();
    }
}
