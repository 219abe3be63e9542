using System.Collections.Concurrent;
using System.Diagnostics;

namespace Stagix;

/// <summary>
/// Runs work on the stage's own thread. Everything that is posted, from any thread and by every <c>await</c>, runs at the
/// beginning of the next frame, never in the middle of another call.
/// </summary>
public sealed class MainThread : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Callback, object? State)> _waiting = new();
    private int _thread = Environment.CurrentManagedThreadId;

    public void Post(Action action) => Post(static action => ((Action)action!)(), action);

    public override void Post(SendOrPostCallback callback, object? state) => _waiting.Enqueue((callback, state));

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (Environment.CurrentManagedThreadId == _thread)
        {
            callback(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(() =>
        {
            try
            {
                callback(state);
            }
            finally
            {
                done.Set();
            }
        });
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>
    /// Makes the calling thread the main thread, with this as its synchronisation context, until the returned object is disposed.
    /// </summary>
    internal ContextScope Enter()
    {
        _thread = Environment.CurrentManagedThreadId;
        var before = Current;
        SetSynchronizationContext(this);
        return new(before);
    }

    internal readonly struct ContextScope(SynchronizationContext? before) : IDisposable
    {
        public void Dispose() => SetSynchronizationContext(before);
    }

    /// <summary>Runs the actions that were queued when the frame began. Actions they post run in the next frame.</summary>
    /// <param name="maxSeconds">The number of seconds after which the remaining actions wait, so that a frame can be drawn.</param>
    internal void RunWaiting(double maxSeconds = double.PositiveInfinity)
    {
        var since = Stopwatch.GetTimestamp();
        var count = _waiting.Count;
        for (var i = 0; i < count && _waiting.TryDequeue(out var work); i++)
        {
            try
            {
                work.Callback(work.State);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[MainThread] A continuation failed");
            }
            if (Stopwatch.GetElapsedTime(since).TotalSeconds >= maxSeconds) return;
        }
    }
}
