using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Server;

/// <summary>
/// Work for several threads, which sleep at once where there is none. In the library's own collection each would look for more again
/// and again before it does, and together they would be busier with that than with the work.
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

    /// <summary>Waits for the next one.</summary>
    /// <returns>False once the queue is closed and all is taken.</returns>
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
