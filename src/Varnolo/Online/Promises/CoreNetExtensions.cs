using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Online.Promises;

/// <summary>Converts tasks to promises. If a task fails or is cancelled, its promise fails.</summary>
internal static class CoreNetExtensions
{
    public static Promise ToPromise(this Task task)
    {
        var promise = new Promise();
        // Call can be used on a worker thread. The promise runs its own callbacks on the main thread.
        After(task, promise, promise.Call);
        return promise;
    }

    public static Promise<T> ToPromise<T>(this Task<T> task)
    {
        var promise = new Promise<T>();
        After(task, promise, () => promise.Call(task.Result));
        return promise;
    }

    /// <summary>Runs the callback on the main thread after the task has succeeded.</summary>
    public static Handler Then(this Task task, Action callback) => task.ToPromise().Then(callback);

    /// <inheritdoc cref="Then"/>
    public static Handler Then<T>(this Task<T> task, Action<T> callback) => task.ToPromise().Then(callback);

    /// <summary>
    /// Runs the callback on a worker thread if the task succeeds. Otherwise, passes the failure to the handler in a later frame, so that
    /// the caller has time to attach a callback.
    /// </summary>
    internal static void After(Task task, Handler handler, Action onSuccess) => task.ContinueWith(
        completed =>
        {
            if (completed.IsCompletedSuccessfully) onSuccess();
            else Timer.SavedRun(() => handler.HandleTask(completed));
        },
        CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);
}
