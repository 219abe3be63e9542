using System.Collections;
using Stagix;

namespace Varnolo.Core.Timing;

public static class AsyncUtilities
{
    /// <summary>Runs a routine on its host as a task. It is cancelled when the routine is stopped or the host goes away.</summary>
    public static Task RunAsTask(this Stagelet host, IEnumerator routine, CancellationToken cancellation = default)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        var running = host.StartRoutine(routine);
        if (running.IsDone) return running.RanToEnd ? Task.CompletedTask : Task.FromCanceled(new(canceled: true));
        var registration = cancellation.Register(running.Stop);
        running.Ended += ranToEnd =>
        {
            registration.Dispose();
            if (ranToEnd) done.SetResult();
            else done.SetCanceled(cancellation);
        };
        return done.Task;
    }
}
