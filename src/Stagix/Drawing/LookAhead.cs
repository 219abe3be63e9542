using System.Runtime.InteropServices;
using SkiaSharp;

namespace Stagix;

/// <summary>Finds the images that will be needed soon, and has them painted on other threads.</summary>
internal static class LookAhead
{
    // Leave two processors free, so that painting never delays a frame.
    private static readonly TaskFactory Painters = new(new ConcurrentExclusiveSchedulerPair(
        TaskScheduler.Default, Math.Max(1, Environment.ProcessorCount - 2)).ConcurrentScheduler);

    /// <summary>Stands in for an image that is still being painted.</summary>
    public static readonly SKImage Blank = SKImage.Create(new(1, 1));

    /// <summary>The system's function that returns freed memory, or null if there is none.</summary>
    private static readonly unsafe delegate* unmanaged<nint, int> Trim = FindTrim();

    private static int _unfinishedCount, _missingCount;

    /// <summary>
    /// Whether <see cref="Prepare"/> is running. Image caches then don't paint missing images themselves, but pass them to <see cref="Enqueue"/>, and report
    /// them with <see cref="CountMissing"/>.
    /// </summary>
    public static bool IsPreparing { get; private set; }

    /// <summary>Paints something on another thread.</summary>
    public static Task<T> Enqueue<T>(Func<T> paint)
    {
        Interlocked.Increment(ref _unfinishedCount);
        return Painters.StartNew(() =>
        {
            try
            {
                return paint();
            }
            finally
            {
                if (Interlocked.Decrement(ref _unfinishedCount) == 0) ReturnMemory();
            }
        });
    }

    /// <summary>Has everything painted that a node could show. Returns true once nothing is missing.</summary>
    public static bool Prepare(Stagenode node, Stage stage)
    {
        _missingCount = 0;
        IsPreparing = true;
        try
        {
            // Requests all images from the caches, as if they were drawn.
            stage.AheadList.ListArt(node, stage.View);
        }
        finally
        {
            IsPreparing = false;
        }
        return _missingCount == 0;
    }

    /// <summary>Called for each image of the prepared node that hasn't been painted yet.</summary>
    public static void CountMissing() => _missingCount++;

    /// <summary>
    /// Returns freed memory to the system. On Linux, the process would otherwise keep it, which adds up when many images are painted and evicted.
    /// </summary>
    public static unsafe void ReturnMemory()
    {
        if (Trim != null) Trim(0);
    }

    private static unsafe delegate* unmanaged<nint, int> FindTrim()
    {
        if (!OperatingSystem.IsLinux()) return null;
        if (!NativeLibrary.TryLoad("libc.so.6", out var library)) return null;
        if (!NativeLibrary.TryGetExport(library, "malloc_trim", out var trim)) return null;
        return (delegate* unmanaged<nint, int>)trim;
    }
}
