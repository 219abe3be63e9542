using SkiaSharp;

namespace Stagix;

/// <summary>
/// Keeps a picture of what lies at the bottom and has rested for a while: the sky, the board. A frame in which only
/// a few things move on top of it then costs a copy instead of painting everything again.
/// </summary>
internal sealed class StillGround : IDisposable
{
    private const int FramesOfRest = 8;

    /// <summary>So many more things must rest before a new picture is worth its cost.</summary>
    private const int WorthwhileGain = 6;

    private readonly SKPaint _copy = new() { BlendMode = SKBlendMode.Src };
    private SKImage? _image;
    private int _restingCount, _frames;

    /// <summary>How many things the kept picture holds.</summary>
    public int Count { get; private set; }

    /// <summary>After so many things the picture should be kept anew; 0 for not now.</summary>
    public int CountToKeep { get; private set; }

    /// <param name="stillCount">How many things from the bottom up are where they were in the last frame.</param>
    public void Begin(SKCanvas canvas, int stillCount)
    {
        if (stillCount < Count) Forget();
        if (_image != null) canvas.DrawImage(_image, 0, 0, SKSamplingOptions.Default, _copy);

        CountToKeep = 0;
        _restingCount = _frames == 0 ? stillCount : Math.Min(_restingCount, stillCount);
        if (++_frames < FramesOfRest) return;
        _frames = 0;
        if (_restingCount >= Count + WorthwhileGain) CountToKeep = _restingCount;
    }

    public void Keep(SKSurface surface)
    {
        _image?.Dispose();
        (_image, Count) = (surface.Snapshot(), CountToKeep);
    }

    public void Forget()
    {
        _image?.Dispose();
        (_image, Count, _frames) = (null, 0, 0);
    }

    public void Dispose()
    {
        Forget();
        _copy.Dispose();
    }
}
