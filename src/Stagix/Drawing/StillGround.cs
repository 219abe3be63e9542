using System.Diagnostics.CodeAnalysis;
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
    private SKBitmap? _kept;
    private SKImage? _image;
    private int _restingCount, _frames;

    /// <summary>How many things the kept picture holds.</summary>
    public int Count { get; private set; }

    /// <summary>After so many things the picture should be kept anew; 0 for not now.</summary>
    public int CountToKeep { get; private set; }

    /// <param name="stillCount">How many things from the bottom up are where they were in the last frame.</param>
    /// <param name="isWorthwhile">Whether so much has changed that a new picture would help.</param>
    public void Begin(SKSurface surface, int stillCount, bool isWorthwhile)
    {
        using (var screen = surface.PeekPixels())
            if (_kept?.Info != screen.Info)
            {
                Forget();
                MakeRoom(screen.Info);
            }
        if (stillCount < Count) Forget();
        CountToKeep = 0;
        _restingCount = _frames == 0 ? stillCount : Math.Min(_restingCount, stillCount);
        if (++_frames < FramesOfRest) return;
        _frames = 0;
        if (isWorthwhile && _restingCount >= Count + WorthwhileGain) CountToKeep = _restingCount;
    }

    public void Show(SKCanvas canvas) => canvas.DrawImage(_image, 0, 0, SKSamplingOptions.Default, _copy);

    public void Keep(SKSurface surface)
    {
        // A copy into memory that is there already: a snapshot would claim that of a whole picture with the next stroke.
        using var screen = surface.PeekPixels();
        MakeRoom(screen.Info);
        using var kept = _kept.PeekPixels();
        screen.ReadPixels(kept);
        _image = SKImage.FromPixels(kept);
        Count = CountToKeep;
    }

    public void Forget()
    {
        _image?.Dispose();
        _image = null;
        Count = 0;
        _frames = 0;
    }

    [MemberNotNull(nameof(_kept))]
    private void MakeRoom(SKImageInfo info)
    {
        _image?.Dispose();
        _image = null;
        if (_kept?.Info == info) return;
        _kept?.Dispose();
        _kept = new(info);
        // Memory is only really there once it has been written to.
        _kept.Erase(SKColors.Black);
    }

    public void Dispose()
    {
        Forget();
        _kept?.Dispose();
        _copy.Dispose();
    }
}
