using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Online.Promises;

/// <summary>Tasks as promises. A task that fails or is cancelled fails its promise.</summary>
internal static class CoreNetExtensions
{
    public static Promise ToPromise(this Task task)
    {
        var promise = new Promise();
        After(task, promise, promise.Call);
        return promise;
    }

    public static Promise<T> ToPromise<T>(this Task<T> task)
    {
        var promise = new Promise<T>();
        After(task, promise, () => promise.Call(task.Result));
        return promise;
    }

    /// <summary>Runs the callback on the main thread when the task is done.</summary>
    public static Handler Then(this Task task, Action callback) => task.ToPromise().Then(callback);

    /// <inheritdoc cref="Then"/>
    public static Handler Then<T>(this Task<T> task, Action<T> callback) => task.ToPromise().Then(callback);

    /// <summary>
    /// Goes on, on a worker thread, or fails the handler as the task failed. That waits for a later frame: a task that has
    /// failed at once would otherwise be faster than the one who is about to wait for it.
    /// </summary>
    internal static void After(Task task, Handler handler, Action goOn) => task.ContinueWith(
        done =>
        {
            if (done.IsCompletedSuccessfully) goOn();
            else Timer.SavedRun(() => handler.HandleTask(done));
        },
        CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);
}
