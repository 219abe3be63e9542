using System.Collections.Concurrent;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Online.Promises;

/// <summary>
/// The part of a promise that reports failures. A failure has a condition, such as "HOUSE_FULL", and a detail. It can come from any thread. One callback
/// receives it, on the main thread in a later frame:
/// <list type="number">
/// <item>the callback for its condition, if there is one,</item>
/// <item>or else a callback of the next handler, if this one forwards its failures,</item>
/// <item>or else the callback for all other failures.</item>
/// </list>
/// A failure without any callback is logged.
/// </summary>
public class Handler
{
    /// <summary>The place in the code where a callback was attached to a promise.</summary>
    private sealed record AttachPoint(string File, int Line, string Member)
    {
        /// <summary>Returns a link with which a console can open the place in the code.</summary>
        public string ToLink() => $"<a href=\"{File}\" line=\"{Line}\">{Member}</a>";
    }

    /// <summary>The promises whose callbacks are running. There are several if one callback runs within another. The innermost is on top.</summary>
    private static readonly Stack<Handler> PromisesInCallback = [];

    private readonly ConcurrentDictionary<string, Action<string>> _callbacksByCondition = [];
    private volatile Action<string>? _callbackForOthers;

    /// <summary>The handler to which this one forwards failures.</summary>
    private volatile Handler? _next;

    private volatile AttachPoint? _attachPoint;

    /// <summary>The condition of a failure that exists from the start, until it is reported.</summary>
    private string? _instantFailure;

    /// <summary>Creates a handler that has already failed. It reports the failure in the next frame, so that the caller can attach a callback before.</summary>
    public static T InstantException<T>(string message) where T : Handler, new()
    {
        var failed = new T { _instantFailure = message };
        RunInLaterFrame(() => failed.HandleInstantException());
        return failed;
    }

    /// <summary>Sets the callback for all failures whose condition has no callback of its own.</summary>
    public void Catch(Action<string> callback) => _callbackForOthers = callback;

    /// <summary>Sets the callback for failures with this condition.</summary>
    public Handler Catch(string condition, Action<string> callback)
    {
        _callbacksByCondition[condition] = callback;
        return this;
    }

    /// <summary>Forwards failures to another handler, except those whose condition has a callback here.</summary>
    public void CatchAndPass(Handler next)
    {
        _next = next;
        PassOnAttachPoint();
    }

    /// <summary>Forwards failures to the promise whose callback is running, so that an operation started by a callback can fail that promise.</summary>
    public void CatchAndPassUp() => CatchAndPass(PromisesInCallback.Peek());

    /// <summary>Reports a failure.</summary>
    /// <param name="condition">Selects the callback. One of the known conditions, or any other message.</param>
    public void CallException(string condition, string? detail = null)
    {
        if (TryReport(condition, detail)) return;
        // Try again in a later frame: another thread may fail the promise before the caller has attached a callback.
        RunInLaterFrame(() =>
        {
            if (!TryReport(condition, detail)) LogUncaught(condition, detail);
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
        var condition = Interlocked.Exchange(ref _instantFailure, null);
        if (condition == null) return false;
        CallException(condition);
        return true;
    }

    /// <summary>Remembers where a callback was attached, for the log.</summary>
    protected internal void OnThen(string file, int line, string member)
    {
        _attachPoint = new(file, line, member);
        PassOnAttachPoint();
    }

    /// <summary>Copies the attach point to the next handler. If a failure isn't handled, the log shows the attach point of the last handler.</summary>
    private void PassOnAttachPoint()
    {
        if (_next is { } next && _attachPoint is { } attachPoint) next._attachPoint = attachPoint;
    }

    /// <summary>
    /// Sets the callback through which a <see cref="PromiseGroup"/> receives the promise's values. A plain handler has no values and never calls it,
    /// so a group that contains one never completes.
    /// </summary>
    internal virtual void InternalPromiseGroupThen(Action<object?> result) { }

    /// <summary>Runs the action on the main thread. Can be called from any thread.</summary>
    private protected static void RunInLaterFrame(Action action) => Timer.RunFromAnyThread(action);

    /// <summary>Runs a callback of this promise, so that <see cref="CatchAndPassUp"/> can find the promise.</summary>
    private protected void RunCallback(Action callback)
    {
        PromisesInCallback.Push(this);
        try
        {
            callback();
        }
        finally
        {
            PromisesInCallback.Pop();
        }
    }

    /// <summary>Passes the failure to a callback in a later frame. Returns false if there is none.</summary>
    private bool TryReport(string condition, string? detail)
    {
        var text = $"{condition}: {detail}";
        // Only choose the handler now. Its callback may still be replaced until that frame, so it's looked up then.
        var receiver = FindChain().Find(handler => handler._callbacksByCondition.ContainsKey(condition));
        if (receiver != null)
        {
            RunInLaterFrame(() => receiver._callbacksByCondition[condition](text));
            return true;
        }
        var last = FindLast();
        if (last?._callbackForOthers == null) return false;
        RunInLaterFrame(() => last._callbackForOthers(text));
        return true;
    }

    /// <summary>Returns this handler and those to which its failures are forwarded, in this order.</summary>
    private List<Handler> FindChain()
    {
        var chain = new List<Handler>();
        for (var handler = this; handler != null && !chain.Contains(handler); handler = handler._next) chain.Add(handler);
        return chain;
    }

    /// <summary>Returns the handler at the end of the chain. Null if the handlers forward failures to each other in a circle.</summary>
    private Handler? FindLast() => FindChain().Find(static handler => handler._next == null);

    private void LogUncaught(string condition, string? detail)
    {
        var attachPoint = FindLast()?._attachPoint ?? _attachPoint ?? new AttachPoint(File: "", Line: 0, Member: "no callback attached");
        Log.Error($"Uncaught Promise Fail: {condition} {detail} at {attachPoint.ToLink()}");
    }
}

/// <summary>An exception with a given stack trace.</summary>
internal sealed class PromiseException(string message, string? stackTrace = null) : Exception(message)
{
    public override string? StackTrace { get; } = stackTrace;
}
