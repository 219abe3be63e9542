namespace Stagix;

/// <summary>
/// Has memory cleaned up between two frames. Else the runtime does it when there is no room left, which is mostly in the
/// middle of a frame that has much to do.
/// </summary>
internal sealed class Sweeper
{
    /// <summary>Far less than the runtime waits for, so that a large frame still finds room.</summary>
    private const long WorthwhileBytes = 2 << 20;

    /// <summary>A clean-up takes some two milliseconds, and five at times.</summary>
    private const double EnoughSeconds = .008;

    private long _bytes;
    private int _count;
    private bool _isLoading;

    /// <summary>Loading has no calm moment: what it needs for a while and what stays is told apart when it is done.</summary>
    public void WaitForLoading() => _isLoading = true;

    /// <param name="seconds">Until the next frame.</param>
    public void Sweep(double seconds)
    {
        if (_isLoading)
        {
            _isLoading = false;
            Task.Run(Settle);
            return;
        }
        if (seconds < EnoughSeconds) return;
        var bytes = GC.GetTotalAllocatedBytes();
        var isClean = GC.CollectionCount(0) != _count;
        if (!isClean && bytes - _bytes < WorthwhileBytes) return;
        if (!isClean) GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        _bytes = bytes;
        _count = GC.CollectionCount(0);
    }

    /// <summary>
    /// Most of what has been loaded stays as long as the program. What has outlived two clean-ups is left alone by later ones, so
    /// these, which take longest, come while the loading picture still stands, and beside the thread that waits for the next frame.
    /// </summary>
    private static void Settle()
    {
        for (var i = 0; i < 2; i++) GC.Collect(1, GCCollectionMode.Forced, blocking: true);
    }
}
