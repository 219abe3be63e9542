using System.Collections.Concurrent;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Online.Promises;

/// <summary>
/// The part of a promise that handles failures, which have a condition and a detail. A failure goes to the callback for its condition.
/// Without one, it goes to the handler that failures are forwarded to, or to the callback for all failures. Unhandled failures are
/// logged. Failures may come from any thread. Callbacks run on the main thread in a later frame.
/// </summary>
public class Handler
{
    /// <summary>The place in the code where a callback was attached to a promise.</summary>
    private sealed record AttachPoint(string File, int Line, string Member)
    {
        /// <summary>Returns a link with which a console can open the place in the code.</summary>
        public string ToLink() => $"<a href=\"{File}\" line=\"{Line}\">{Member}</a>";
    }

    // The promises whose callbacks are running, with the innermost one on top.
    private static readonly Stack<Handler> RunningPromises = [];

    private readonly ConcurrentDictionary<string, Action<string>> _callbacksByCondition = [];

    /// <summary>The callback for all other failures.</summary>
    private volatile Action<string>? _failureCallback;

    /// <summary>The handler to which failures are forwarded.</summary>
    private volatile Handler? _next;

    private volatile AttachPoint? _attachPoint;
    private string? _instantExceptionMessage;

    /// <summary>
    /// Returns a handler that has already failed. It reports the failure in the next frame, after the caller has attached a callback.
    /// </summary>
    public static T InstantException<T>(string message) where T : Handler, new()
    {
        var failed = new T { _instantExceptionMessage = message };
        RunInLaterFrame(() => failed.HandleInstantException());
        return failed;
    }

    /// <summary>Sets the callback for all failures that have no callback of their own.</summary>
    public void Catch(Action<string> handler) => _failureCallback = handler;

    /// <summary>Sets the callback for failures with this condition.</summary>
    public Handler Catch(string condition, Action<string> handler)
    {
        _callbacksByCondition[condition] = handler;
        return this;
    }

    /// <summary>Forwards failures to another handler, unless this one has a callback for their condition.</summary>
    public void CatchAndPass(Handler handler)
    {
        _next = handler;
        // If nobody handles the failure, the log names the attach point of the last handler.
        handler._attachPoint = _attachPoint ?? handler._attachPoint;
    }

    /// <summary>Forwards failures to the promise whose callback is running.</summary>
    public void CatchAndPassUp() => CatchAndPass(RunningPromises.Peek());

    /// <summary>Reports a failure.</summary>
    /// <param name="condition">Selects the callback. One of the known conditions, or any other message.</param>
    public void CallException(string condition, string? detail = null)
    {
        if (TryReport(condition, detail)) return;
        // Try again in a later frame: another thread may fail the promise before the caller has attached a callback.
        RunInLaterFrame(() =>
        {
            if (TryReport(condition, detail)) return;
            var attachPoint = FindReceiver(condition)?._attachPoint ?? _attachPoint ?? new("", 0, "no callback attached");
            Log.Error($"Uncaught Promise Fail: {condition} {detail} at {attachPoint.ToLink()}");
        });
    }

    /// <summary>Reports the failure if the task has failed or was cancelled. Returns false if it succeeded.</summary>
    public bool HandleTask(Task task)
    {
        if (task.IsCompletedSuccessfully) return false;
        Exception exception = task.Exception ?? (Exception)new TaskCanceledException(task);
        while (exception.InnerException is { } inner) exception = inner;
        CallException(exception.Message, exception.StackTrace ?? "");
        return true;
    }

    /// <summary>Reports the failure that the handler was created with. Returns false if there is none or it was already reported.</summary>
    public bool HandleInstantException()
    {
        if (Interlocked.Exchange(ref _instantExceptionMessage, null) is not { } message) return false;
        CallException(message);
        return true;
    }

    /// <summary>Remembers where a callback was attached, for the log.</summary>
    protected void OnThen(string file, int line, string member)
    {
        _attachPoint = new(file, line, member);
        if (_next is { } next) next._attachPoint = _attachPoint;
    }

    /// <summary>
    /// Sets the callback through which a <see cref="PromiseGroup"/> receives the promise's values.
    /// A plain handler has no values. It never calls the callback, so a group that contains one never completes.
    /// </summary>
    internal virtual void InternalPromiseGroupThen(Action<object?> result) { }

    /// <summary>Runs the action on the main thread. Can be called from any thread.</summary>
    private protected static void RunInLaterFrame(Action action) => Timer.SavedRun(action);

    private bool TryReport(string condition, string? detail)
    {
        if (FindReceiver(condition) is not { } receiver) return false;
        var text = $"{condition}: {detail}";
        if (receiver._callbacksByCondition.ContainsKey(condition))
        {
            RunInLaterFrame(() => receiver._callbacksByCondition[condition](text));
            return true;
        }
        if (receiver._failureCallback == null) return false;
        RunInLaterFrame(() => receiver._failureCallback?.Invoke(text));
        return true;
    }

    /// <summary>Follows the chain of forwarding to the first handler with a callback for this condition, or to the last one if none has any.</summary>
    /// <returns>Null if the handlers forward to each other in a circle, so that there is no last one.</returns>
    private Handler? FindReceiver(string condition)
    {
        var visited = new HashSet<Handler>();
        var handler = this;
        while (visited.Add(handler))
        {
            if (handler._callbacksByCondition.ContainsKey(condition) || handler._next is not { } next) return handler;
            handler = next;
        }
        return null;
    }

    /// <summary>Runs a callback of this promise. <see cref="CatchAndPassUp"/> can then find the promise.</summary>
    private protected void RunCallback(Action callback)
    {
        RunningPromises.Push(this);
        try
        {
            callback();
        }
        finally
        {
            RunningPromises.Pop();
        }
    }
}

/// <summary>An exception with a given stack trace.</summary>
internal sealed class PromiseException(string message, string? stackTrace = null) : Exception(message)
{
    public override string? StackTrace { get; } = stackTrace;
}
