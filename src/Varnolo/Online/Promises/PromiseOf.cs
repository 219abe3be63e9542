using System.Runtime.CompilerServices;

namespace Varnolo.Online.Promises;

/// <summary>
/// The base class of promises with any number of values. A promise can be fulfilled repeatedly. Each time, its only callback runs on the
/// main thread in a later frame. Values aren't stored, so a callback attached after that frame doesn't receive them.
/// </summary>
public abstract class PromiseOf<TSelf, TValues> : Handler where TSelf : PromiseOf<TSelf, TValues>, new()
{
    private Action<TValues>? _callback;
    private bool _isInstant;
    private TValues _instantValues = default!;

    /// <summary>Adds the promise to a group, which then receives its values. The compiler fills in the caller's place in the code, for the log.</summary>
    public TSelf Then(PromiseGroup promiseGroup, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "")
    {
        promiseGroup.AddPromise(this);
        OnThen(file, line, member);
        return (TSelf)this;
    }

    /// <summary>Like <see cref="Handler.CatchAndPass"/>, but returns this promise, so that a callback for its values can follow.</summary>
    public TSelf Pass(Handler handler)
    {
        CatchAndPass(handler);
        return (TSelf)this;
    }

    /// <summary>Creates a promise that is already fulfilled. Callbacks run as soon as they are attached.</summary>
    private protected static TSelf CreateFulfilled(TValues values) => new() { _isInstant = true, _instantValues = values };

    /// <summary>Sets the callback for the values, and remembers where that happened. If a failure isn't handled, the log names this place.</summary>
    private protected TSelf Attach(Action<TValues> callback, string file, int line, string member)
    {
        SetCallback(callback);
        OnThen(file, line, member);
        return (TSelf)this;
    }

    /// <summary>Fulfils the promise. Can be called from any thread.</summary>
    private protected void Deliver(TValues values) => RunInLaterFrame(() => Invoke(values));

    /// <summary>Packs the values into a single object for a group.</summary>
    private protected abstract object? Pack(TValues values);

    internal sealed override void InternalPromiseGroupThen(Action<object?> result) => SetCallback(values => result(Pack(values)));

    private void SetCallback(Action<TValues> callback)
    {
        _callback = callback;
        if (_isInstant) Invoke(_instantValues);
    }

    private void Invoke(TValues values)
    {
        if (_callback is { } callback) RunCallback(() => callback(values));
    }
}
