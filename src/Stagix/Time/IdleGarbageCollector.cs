namespace Stagix;

/// <summary>
/// Collects garbage between two frames. Otherwise the runtime does it when memory runs out, which is mostly
/// in the middle of a busy frame.
/// </summary>
internal sealed class IdleGarbageCollector
{
    /// <summary>Far less than the runtime waits for, so that a large frame still has enough memory.</summary>
    private const long WorthwhileBytes = 2 << 20;

    /// <summary>A collection takes about two milliseconds, and sometimes five.</summary>
    private const double MinSeconds = .008;

    private long _lastBytes;
    private int _lastCollectionCount;
    private bool _isLoading;

    /// <summary>Postpones the collection until loading is over. Only then is it clear which objects stay.</summary>
    public void WaitForLoading() => _isLoading = true;

    /// <param name="seconds">The time until the next frame.</param>
    public void Collect(double seconds)
    {
        if (_isLoading)
        {
            _isLoading = false;
            Task.Run(PromoteLoadedObjects);
            return;
        }
        if (seconds < MinSeconds) return;
        var bytes = GC.GetTotalAllocatedBytes();
        var hasCollected = GC.CollectionCount(0) != _lastCollectionCount;
        if (!hasCollected && bytes - _lastBytes < WorthwhileBytes) return;
        if (!hasCollected) GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        _lastBytes = bytes;
        _lastCollectionCount = GC.CollectionCount(0);
    }

    /// <summary>
    /// Most loaded objects live as long as the program. Once they have survived two collections, later ones skip them. These two take
    /// longest, so they run while the loading screen is still shown, on another thread than the one that waits for the next frame.
    /// </summary>
    private static void PromoteLoadedObjects()
    {
        for (var i = 0; i < 2; i++) GC.Collect(1, GCCollectionMode.Forced, blocking: true);
    }
}
