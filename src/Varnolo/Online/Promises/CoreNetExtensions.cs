using System.Runtime.CompilerServices;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Online.Promises;

/// <summary>Converts tasks to promises. If a task fails or is cancelled, its promise fails.</summary>
internal static class CoreNetExtensions
{
    public static Promise ToPromise(this Task task)
    {
        var promise = new Promise();
        WhenCompleted(task, onSuccess: promise.Call, reportFailureTo: promise);
        return promise;
    }

    public static Promise<T> ToPromise<T>(this Task<T> task)
    {
        var promise = new Promise<T>();
        WhenCompleted(task, onSuccess: () => promise.Call(task.Result), reportFailureTo: promise);
        return promise;
    }

    /// <summary>Runs the callback on the main thread after the task has succeeded.</summary>
    /// <inheritdoc cref="Promise.Then"/>
    public static Handler Then(
        this Task task, Action callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        task.ToPromise().Then(callback, file, line, member);

    /// <inheritdoc cref="Then"/>
    public static Handler Then<T>(
        this Task<T> task, Action<T> callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        task.ToPromise().Then(callback, file, line, member);

    /// <summary>Waits for the task without blocking the caller.</summary>
    /// <param name="onSuccess">
    /// Fulfils the promise, or fails it if the result can't be used. Runs on a worker thread, but the promise runs its callback on the main thread.
    /// </param>
    /// <param name="reportFailureTo">Receives a failure on the main thread in a later frame, so that the caller has time to attach a callback.</param>
    internal static void WhenCompleted(Task task, Action onSuccess, Handler reportFailureTo) => task.ContinueWith(
        completed =>
        {
            if (completed.IsCompletedSuccessfully) onSuccess();
            else FailInLaterFrame(reportFailureTo, completed);
        },
        CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);

    private static void FailInLaterFrame(Handler promise, Task failedTask) => Timer.RunFromAnyThread(() => promise.HandleTask(failedTask));
}
