using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Server;

/// <summary>
/// A work queue for several threads, which sleep as soon as it is empty. With the runtime's own collection, they would first keep polling for more work,
/// which would take longer than the work itself.
/// </summary>
sealed class WorkQueue<T> where T : notnull
{
    private readonly object _lock = new();
    private readonly Queue<T> _waiting = [];
    private bool _isClosed;

    /// <returns>False once the queue is closed.</returns>
    public bool TryAdd(T work)
    {
        lock (_lock)
        {
            if (_isClosed) return false;
            _waiting.Enqueue(work);
            Monitor.Pulse(_lock);
            return true;
        }
    }

    /// <summary>Waits for the next piece of work.</summary>
    /// <returns>False once the queue is closed and empty.</returns>
    public bool TryTake([MaybeNullWhen(false)] out T work)
    {
        lock (_lock)
        {
            while (_waiting.Count == 0 && !_isClosed) Monitor.Wait(_lock);
            return _waiting.TryDequeue(out work);
        }
    }

    public void Close()
    {
        lock (_lock)
        {
            _isClosed = true;
            Monitor.PulseAll(_lock);
        }
    }
}
