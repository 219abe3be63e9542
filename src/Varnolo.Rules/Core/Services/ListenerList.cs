using Stagix;

namespace Varnolo.Core.Services;

/// <summary>
/// Listeners of one kind, called in order of registration. A listener that is registered twice is called twice.
/// Listeners can be added or removed during a call, and one that throws doesn't affect the others. Destroyed
/// components are no longer called.
/// </summary>
/// <param name="owner">The name to use in the log when a listener throws.</param>
internal sealed class ListenerList<T>(string owner) where T : class
{
    private T[] _listeners = [];

    public ReadOnlySpan<T> Current => _listeners;

    public void Add(T listener) => _listeners = [.. _listeners, listener];

    public void AddOnce(T listener)
    {
        if (!_listeners.Contains(listener)) Add(listener);
    }

    public void Remove(T listener)
    {
        var index = Array.IndexOf(_listeners, listener);
        if (index >= 0) _listeners = [.. _listeners[..index], .. _listeners[(index + 1)..]];
    }

    public void Notify(Action<T> call) => Notify(call, static (listener, call) => call(listener));

    /// <param name="argument">Passed to the callback, so that it can be static.</param>
    public void Notify<TArgument>(TArgument argument, Action<T, TArgument> call)
    {
        foreach (var listener in _listeners)
        {
            if (listener is Stageobject { IsDestroyed: true })
            {
                Remove(listener);
                continue;
            }
            try
            {
                call(listener, argument);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[{owner}] {listener.GetType().Name} failed");
            }
        }
    }
}
