using Stagix;

namespace Varnolo.Core.Services;

/// <summary>
/// Listeners of one kind, in the order of their registration. Whoever is registered twice is called twice. A
/// listener may come or go while the others are being told, and one that fails keeps nothing from the rest. A
/// component that is gone is told nothing more.
/// </summary>
/// <param name="owner">Who speaks in the log when a listener fails.</param>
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

    public void Tell<TNews>(TNews news, Action<T, TNews> tell)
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
                tell(listener, news);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[{owner}] {listener.GetType().Name} failed");
            }
        }
    }
}
