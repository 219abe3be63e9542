using System.Diagnostics.CodeAnalysis;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Keeps a picture of everything at the bottom that has been at rest for a while, such as the sky and the board. If only a few images move above it, a frame
/// copies this picture instead of repainting everything.
/// </summary>
internal sealed class StaticBackground : IDisposable
{
    private const int FramesOfRest = 8;

    /// <summary>How many more operations must be at rest before a new copy is worth its cost.</summary>
    private const int WorthwhileGain = 6;

    private readonly SKPaint _copyPaint = new() { BlendMode = SKBlendMode.Src };
    private SKBitmap? _bitmap;
    private SKImage? _image;

    // The number of frames observed for the next decision, and how many operations have stayed the same in all of them.
    private int _observedFrames, _restingCount;

    /// <summary>The number of drawing operations that the copy contains, counted from the bottom. 0 if there is no copy.</summary>
    public int CopiedCount { get; private set; }

    /// <summary>Begins a frame. Forgets the copy if something in it has changed, and decides whether to make a new one.</summary>
    /// <param name="unchangedCount">The number of operations, counted from the bottom, that haven't changed since the last frame.</param>
    /// <param name="isWorthwhile">Whether enough of the picture has changed for a new copy to help.</param>
    /// <returns>The number of operations that a new copy should contain, or 0 if none is needed.</returns>
    public int Begin(SKSurface surface, int unchangedCount, bool isWorthwhile)
    {
        FitBitmap(surface);
        var hasCopyChanged = unchangedCount < CopiedCount;
        if (hasCopyChanged) Forget();

        var hasObservedEnough = Observe(unchangedCount);
        var gain = _restingCount - CopiedCount;
        var needsCopy = hasObservedEnough && isWorthwhile && gain >= WorthwhileGain;
        return needsCopy ? _restingCount : 0;
    }

    /// <summary>Updates the number of resting operations. Returns true every few frames, when it's time for a decision.</summary>
    private bool Observe(int unchangedCount)
    {
        var isFirstFrame = _observedFrames == 0;
        _restingCount = isFirstFrame ? unchangedCount : Math.Min(_restingCount, unchangedCount);
        _observedFrames++;
        if (_observedFrames < FramesOfRest) return false;
        _observedFrames = 0;
        return true;
    }

    /// <summary>Draws the copy over the whole picture.</summary>
    public void Show(SKCanvas canvas) => canvas.DrawImage(_image, 0, 0, SKSamplingOptions.Default, _copyPaint);

    /// <summary>Copies the surface, on which only the background has been drawn.</summary>
    /// <param name="count">The number of operations that were drawn.</param>
    public void Keep(SKSurface surface, int count)
    {
        // Copy the pixels into existing memory. A snapshot would make the next drawing operation allocate memory for a whole picture.
        using var screen = surface.PeekPixels();
        PrepareBitmap(screen.Info);
        using var pixels = _bitmap.PeekPixels();
        screen.ReadPixels(pixels);
        _image = SKImage.FromPixels(pixels);
        CopiedCount = count;
    }

    public void Forget()
    {
        _image?.Dispose();
        _image = null;
        CopiedCount = 0;
        _observedFrames = 0;
    }

    private void FitBitmap(SKSurface surface)
    {
        using var screen = surface.PeekPixels();
        if (_bitmap?.Info == screen.Info) return;
        Forget();
        PrepareBitmap(screen.Info);
    }

    [MemberNotNull(nameof(_bitmap))]
    private void PrepareBitmap(SKImageInfo info)
    {
        _image?.Dispose();
        _image = null;
        if (_bitmap?.Info == info) return;
        _bitmap?.Dispose();
        _bitmap = new(info);
        // Write to the memory now, because the system only allocates it on the first write.
        _bitmap.Erase(SKColors.Black);
    }

    public void Dispose()
    {
        Forget();
        _bitmap?.Dispose();
        _copyPaint.Dispose();
    }
}
