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
                if (Interlocked.Decrement(ref _unfinishedCount) == 0) FreedMemory.ReturnToSystem();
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
}
