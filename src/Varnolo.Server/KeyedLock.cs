using Stagix;

namespace Varnolo.Server;

/// <summary>For each name, lets one caller at a time have a turn, in the order of arrival.</summary>
sealed class KeyedLock<T> where T : notnull
{
    /// <summary>Completes when the last caller for each name is done.</summary>
    private readonly Dictionary<T, Task> _ends = [];

    /// <returns>The turn, which ends when it is disposed.</returns>
    public async Task<IDisposable> Wait(T name, CancellationToken cancellation = default)
    {
        var end = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Task? before;
        lock (_ends)
        {
            before = _ends.GetValueOrDefault(name);
            _ends[name] = end.Task;
        }
        try
        {
            if (before != null) await before.WaitAsync(cancellation);
        }
        catch
        {
            // Callers behind this one still have to wait for those before it.
            _ = before!.ContinueWith(_ => Leave(name, end), TaskScheduler.Default);
            throw;
        }
        return new Subscription(() => Leave(name, end));
    }

    private void Leave(T name, TaskCompletionSource end)
    {
        lock (_ends)
            if (_ends[name] == end.Task) _ends.Remove(name);
        end.SetResult();
    }
}
