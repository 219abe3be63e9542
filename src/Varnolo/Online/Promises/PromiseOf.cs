namespace Varnolo.Online.Promises;

/// <summary>
/// The base class of promises, whatever the number of their values. A promise passes values from any thread to a callback on the main thread, which runs in a
/// later frame. It can do so repeatedly. Values aren't stored, so a callback that is attached after that frame doesn't receive them. The only exception is a
/// promise that is created fulfilled: it stores its values, and passes them to every callback immediately.
/// </summary>
/// <typeparam name="TValues">All values in one type, for example a tuple.</typeparam>
public abstract class PromiseOf<TValues> : Handler
{
    private Action<TValues>? _callback;

    // Only for a promise that is created fulfilled.
    private bool _isFulfilledFromStart;
    private TValues _startValues = default!;

    private protected void FulfilFromStart(TValues values)
    {
        _isFulfilledFromStart = true;
        _startValues = values;
    }

    /// <summary>Sets the callback for the values, and remembers where in the code that happened, for the log.</summary>
    private protected Handler Attach(Action<TValues> callback, string file, int line, string member)
    {
        SetCallback(callback);
        OnThen(file, line, member);
        return this;
    }

    /// <summary>Passes values to the callback in a later frame. Can be called from any thread.</summary>
    private protected void Deliver(TValues values) => RunInLaterFrame(() => Invoke(values));

    /// <summary>Returns the values as the single object that a <see cref="PromiseGroup"/> keeps for each promise.</summary>
    private protected abstract object? ToGroupResult(TValues values);

    internal sealed override void InternalPromiseGroupThen(Action<object?> result) => SetCallback(values => result(ToGroupResult(values)));

    private void SetCallback(Action<TValues> callback)
    {
        _callback = callback;
        if (_isFulfilledFromStart) Invoke(_startValues);
    }

    private void Invoke(TValues values)
    {
        if (_callback is { } callback) RunCallback(() => callback(values));
    }
}
