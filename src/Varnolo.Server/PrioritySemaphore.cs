namespace Varnolo.Server;

/// <summary>
/// Admits a limited number of callers at a time. Those who have used least go first, so players who request a
/// lot are overtaken by all others.
/// </summary>
/// <param name="capacity">The total size that is admitted at a time. A caller that needs more gets all of it.</param>
sealed class PrioritySemaphore(int capacity)
{
    /// <summary>The space that a caller occupies until this is disposed.</summary>
    public sealed class Lease(PrioritySemaphore semaphore, int size) : IDisposable
    {
        private int _size = size;

        public void Dispose() => KeepOnly(0);

        /// <summary>Releases the space after this time if it's still occupied.</summary>
        public void DisposeAfter(TimeSpan time) => Task.Delay(time).ContinueWith(_ => Dispose(), TaskScheduler.Default);

        /// <summary>Reduces the lease to this size and releases the rest.</summary>
        public void KeepOnly(int size)
        {
            lock (semaphore._waiting)
            {
                if (size >= _size) return;
                semaphore._available += _size - size;
                _size = size;
                semaphore.AdmitWaiting();
            }
        }
    }

    private readonly PriorityQueue<(TaskCompletionSource Turn, int Size), double> _waiting = new();
    private readonly int _capacity = capacity;
    private int _available = capacity;

    /// <param name="rank">The lowest goes first.</param>
    /// <returns>The caller's lease, which is released when it is disposed.</returns>
    public async Task<Lease> Acquire(double rank, int size = 1, CancellationToken cancellation = default)
    {
        size = Math.Min(size, _capacity);
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (_waiting)
        {
            _waiting.Enqueue((turn, size), rank);
            AdmitWaiting();
        }
        await using (cancellation.Register(() => turn.TrySetCanceled(cancellation))) await turn.Task;
        return new(this, size);
    }

    private void AdmitWaiting()
    {
        while (_waiting.TryPeek(out var next, out _) && (next.Size <= _available || next.Turn.Task.IsCanceled))
        {
            _waiting.Dequeue();
            if (next.Turn.TrySetResult()) _available -= next.Size;
        }
    }
}
