using SkiaSharp;

namespace Stagix;

/// <summary>
/// Paints one picture on several threads, in horizontal bands. The calling thread paints every band that no other thread has started, so it works alone if all
/// others are busy.
/// </summary>
internal sealed class ParallelPainter : IDisposable
{
    private const int BandHeight = 96;
    private const int MaxHelpers = 3;

    /// <summary>The minimum number of pixels for which it is worth using other threads.</summary>
    private const float WorthwhilePixels = 200_000;

    /// <summary>The number of threads that help the calling one.</summary>
    private static readonly int Helpers = Math.Min(MaxHelpers, Environment.ProcessorCount - 1);

    /// <summary>One picture, shared by all threads that paint it.</summary>
    private sealed class Work(SKSurface[] surfaces, SKPicture picture, SKRectI area) : IThreadPoolWorkItem
    {
        private readonly int _bandCount = (area.Height + BandHeight - 1) / BandHeight;
        private int _threadCount, _startedBands, _finishedBands;

        public bool IsDone => Volatile.Read(ref _finishedBands) == _bandCount;

        public void Execute()
        {
            SKCanvas? canvas = null;
            // A thread that starts too late finds no band left and touches nothing.
            for (var band = TakeBand(); band < _bandCount; band = TakeBand())
            {
                canvas ??= TakeSurface().Canvas;
                var top = area.Top + band * BandHeight;
                canvas.Save();
                canvas.ClipRect(new(area.Left, top, area.Right, Math.Min(area.Bottom, top + BandHeight)));
                canvas.DrawPicture(picture);
                canvas.Restore();
                Interlocked.Increment(ref _finishedBands);
            }
        }

        /// <summary>Returns the index of the next band that no thread has started. Beyond the last one, there is nothing left to do.</summary>
        private int TakeBand() => Interlocked.Increment(ref _startedBands) - 1;

        /// <summary>Returns a surface that no other thread uses.</summary>
        private SKSurface TakeSurface() => surfaces[Interlocked.Increment(ref _threadCount) - 1];
    }

    private readonly SKPictureRecorder _recorder = new();

    /// <summary>A paint that leaves every colour as it is.</summary>
    private readonly SKPaint _noChange = new() { Color = SKColors.White, BlendMode = SKBlendMode.Modulate };

    // One surface for each thread. They all share the pixels of the target surface.
    private readonly SKSurface[] _threadSurfaces = new SKSurface[Helpers + 1];

    /// <summary>The surface that is painted on several threads, or null if the calling thread paints it directly.</summary>
    private SKSurface? _surface;
    private SKImageInfo _info;
    private nint _pixels;
    private SKRectI _area;

    /// <summary>
    /// Starts painting an area of a surface and returns the canvas for it. The result is on the surface after <see cref="End"/>.
    /// </summary>
    /// <param name="pixelCount">The number of pixels that will be painted.</param>
    public SKCanvas Begin(SKSurface surface, SKRectI area, float pixelCount)
    {
        var isWorthwhile = Helpers > 0 && surface.Context == null && pixelCount >= WorthwhilePixels;
        _surface = isWorthwhile ? surface : null;
        _area = area;
        return isWorthwhile ? _recorder.BeginRecording(area) : surface.Canvas;
    }

    public void End()
    {
        if (_surface == null) return;
        using var picture = _recorder.EndRecording();
        // Draw on the surface itself before changing its pixels directly. Otherwise existing snapshots of it would change too.
        _surface.Canvas.DrawPoint(0, 0, _noChange);
        UpdateThreadSurfaces(_surface);
        var work = new Work(_threadSurfaces, picture, _area);
        for (var i = 0; i < Helpers; i++) ThreadPool.UnsafeQueueUserWorkItem(work, preferLocal: false);
        work.Execute();
        // Don't sleep, because other threads finish the remaining bands in less than a millisecond.
        var wait = new SpinWait();
        while (!work.IsDone) wait.SpinOnce(sleep1Threshold: -1);
    }

    public void Dispose()
    {
        foreach (var surface in _threadSurfaces) surface?.Dispose();
        _recorder.Dispose();
        _noChange.Dispose();
    }

    private void UpdateThreadSurfaces(SKSurface surface)
    {
        using var pixels = surface.PeekPixels();
        if (pixels.Info == _info && pixels.GetPixels() == _pixels) return;
        _info = pixels.Info;
        _pixels = pixels.GetPixels();
        for (var i = 0; i < _threadSurfaces.Length; i++)
        {
            _threadSurfaces[i]?.Dispose();
            _threadSurfaces[i] = SKSurface.Create(_info, _pixels, pixels.RowBytes);
        }
    }
}
