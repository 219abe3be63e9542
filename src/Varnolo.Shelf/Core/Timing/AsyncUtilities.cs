using System.Collections;
using Stagix;

namespace Varnolo.Core.Timing;

internal static class AsyncUtilities
{
    /// <summary>
    /// Runs a routine on its host as a task. The task is cancelled if the routine is stopped or fails, or if the host is destroyed. A
    /// failure is logged.
    /// </summary>
    public static async Task RunAsTask(this Stagelet host, IEnumerator routine, CancellationToken cancellation = default)
    {
        cancellation.ThrowIfCancellationRequested();
        var running = host.StartRoutine(routine);
        if (!running.IsDone)
        {
            var ended = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            running.Ended += _ => ended.SetResult();
            var mainThread = host.Stage.MainThread;
            using var stop = cancellation.Register(() => mainThread.Post(running.Stop));
            await ended.Task;
        }
        if (!running.RanToEnd) throw new OperationCanceledException(cancellation);
    }
}
