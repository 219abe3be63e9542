using System.Reflection;
using Varnolo.Core.Services;

namespace Varnolo.Core.Containers;

/// <summary>
/// Listeners that are all notified by the same method, which is given by its name: <c>new Listen&lt;IPauseListener&gt;(nameof(IPauseListener.OnPause))</c>.
/// </summary>
/// <param name="defaultListenMethod">The name of a method of <typeparamref name="T"/> without parameters. If it doesn't exist, nothing is called.</param>
internal sealed class Listen<T>(string defaultListenMethod) where T : class
{
    private readonly ListenerList<T> _listeners = new(nameof(Listen<>));
    private readonly MethodInfo? _method = typeof(T).GetMethod(defaultListenMethod, []);

    /// <summary>Adds a listener, unless it's already in the list.</summary>
    public void AddListener(T listener) => _listeners.AddOnce(listener);

    public void RemoveListener(T listener) => _listeners.Remove(listener);

    public void TriggerListeners()
    {
        if (_method != null) _listeners.Notify(_method, Call);
    }

    private static void Call(T listener, MethodInfo method) =>
        method.Invoke(listener, BindingFlags.DoNotWrapExceptions, binder: null, parameters: null, culture: null);
}
