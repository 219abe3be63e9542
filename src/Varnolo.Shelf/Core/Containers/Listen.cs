using System.Reflection;
using Varnolo.Core.Services;

namespace Varnolo.Core.Containers;

/// <summary>Notifies listeners by calling their method with the given name. Each listener can only be registered once.</summary>
internal sealed class Listen<T>(string defaultListenMethod) where T : class
{
    private readonly ListenerList<T> _listeners = new(nameof(Listen<>));
    private readonly MethodInfo? _method = typeof(T).GetMethod(defaultListenMethod, []);

    public void AddListener(T listener) => _listeners.AddOnce(listener);

    public void RemoveListener(T listener) => _listeners.Remove(listener);

    public void TriggerListeners() =>
        _listeners.Notify(_method, static (listener, method) => method?.Invoke(listener, BindingFlags.DoNotWrapExceptions, null, null, null));
}

/// <summary>An empty placeholder for a set of events.</summary>
internal sealed class EventSet;
