namespace Stagix;

/// <summary>Collects garbage between frames. Left to itself, the runtime usually does it in the middle of a busy frame.</summary>
internal sealed class IdleGarbageCollector
{
    /// <summary>
    /// How much must have been allocated to make a collection worthwhile. The runtime itself waits for far more, so even a busy frame rarely triggers a
    /// collection.
    /// </summary>
    private const long WorthwhileBytes = 2 << 20;

    /// <summary>The time that must be left before the next frame. A collection usually takes two milliseconds, but sometimes five.</summary>
    private const double MinSeconds = .008;

    // How much had been allocated at the last collection, and the number of collections until then.
    private long _lastBytes;
    private int _lastCollectionCount;
    private bool _hasLoadedObjects;

    /// <summary>Called instead of <see cref="Collect"/> while a scene is loading, because it isn't clear yet which objects stay.</summary>
    public void SkipWhileLoading() => _hasLoadedObjects = true;

    /// <summary>Collects garbage if there is enough of it and enough time.</summary>
    /// <param name="seconds">The time until the next frame.</param>
    public void Collect(double seconds)
    {
        if (_hasLoadedObjects)
        {
            _hasLoadedObjects = false;
            Task.Run(PromoteLoadedObjects);
            return;
        }
        if (seconds < MinSeconds) return;
        var bytes = GC.GetTotalAllocatedBytes();
        var hasRuntimeCollected = GC.CollectionCount(0) != _lastCollectionCount;
        if (!hasRuntimeCollected)
        {
            if (bytes - _lastBytes < WorthwhileBytes) return;
            GC.Collect(0, GCCollectionMode.Forced, blocking: true);
        }
        _lastBytes = bytes;
        _lastCollectionCount = GC.CollectionCount(0);
    }

    /// <summary>
    /// Runs two collections, so that later ones skip the loaded objects, most of which live as long as the program. Because these two take longest, they run on
    /// another thread while the loading screen is still shown.
    /// </summary>
    private static void PromoteLoadedObjects()
    {
        for (var i = 0; i < 2; i++) GC.Collect(1, GCCollectionMode.Forced, blocking: true);
    }
}
