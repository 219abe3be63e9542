using System.Reflection;
using Varnolo.Core.Services;

namespace Varnolo.Core.Containers;

/// <summary>Notifies listeners by calling one of their methods. Each listener can only be registered once.</summary>
/// <param name="defaultListenMethod">The name of a method of <typeparamref name="T"/> without parameters. If there is none, nothing is called.</param>
internal sealed class Listen<T>(string defaultListenMethod) where T : class
{
    private readonly ListenerList<T> _listeners = new(nameof(Listen<>));
    private readonly MethodInfo? _method = typeof(T).GetMethod(defaultListenMethod, []);

    public void AddListener(T listener) => _listeners.AddOnce(listener);

    public void RemoveListener(T listener) => _listeners.Remove(listener);

    public void TriggerListeners()
    {
        if (_method != null) _listeners.Notify(_method, Call);
    }

    private static void Call(T listener, MethodInfo method) =>
        method.Invoke(listener, BindingFlags.DoNotWrapExceptions, binder: null, parameters: null, culture: null);
}

/// <summary>The type of a field that groups events. It has no events of its own.</summary>
internal sealed class EventSet;
