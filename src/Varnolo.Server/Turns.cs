using Stagix;

namespace Varnolo.Server;

/// <summary>For each name, one at a time has his turn, in the order in which they came.</summary>
sealed class Turns<T> where T : notnull
{
    /// <summary>When the last one who came for each will be done.</summary>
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
            // Those behind him still wait for those before him.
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
