using Stagix;

namespace Varnolo.Server;

/// <summary>A set of named locks. One caller at a time can hold each of them, in the order of arrival.</summary>
sealed class KeyedLock<T> where T : notnull
{
    /// <summary>For each name, the task that completes when the last caller in the queue is done.</summary>
    private readonly Dictionary<T, Task> _lastTurns = [];

    /// <returns>The held lock, which is released when this is disposed.</returns>
    public async Task<IDisposable> Wait(T name, CancellationToken cancellation = default)
    {
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Task? previousTurn;
        lock (_lastTurns)
        {
            previousTurn = _lastTurns.GetValueOrDefault(name);
            _lastTurns[name] = turn.Task;
        }
        try
        {
            if (previousTurn != null) await previousTurn.WaitAsync(cancellation);
        }
        catch
        {
            // Callers behind this one still have to wait for those before it.
            _ = previousTurn!.ContinueWith(_ => EndTurn(name, turn), TaskScheduler.Default);
            throw;
        }
        return new Subscription(() => EndTurn(name, turn));
    }

    private void EndTurn(T name, TaskCompletionSource turn)
    {
        lock (_lastTurns)
            if (_lastTurns[name] == turn.Task) _lastTurns.Remove(name);
        turn.SetResult();
    }
}
