using Varnolo.Core.Services;

namespace Varnolo.Match.Engine;

/// <summary>Logs an error once if listeners block a match for too long. It can't unblock the match.</summary>
internal sealed class BusyWatch(ListenerList<IMoveListener> listeners)
{
    private const float ListenerTimeoutDuration = 30;

    private HashSet<string> _busyListeners = [];
    private HashSet<string> _lastBusyListeners = [];
    private float _busySeconds;
    private bool _timeoutLogged;

    public bool AreListenersBusy
    {
        get
        {
            foreach (var listener in listeners.Current)
                if (listener.IsBusy) return true;
            return false;
        }
    }

    /// <summary>Restarts the timeout, after a move or when no listener is busy.</summary>
    public void Restart()
    {
        _busySeconds = 0;
        _timeoutLogged = false;
    }

    /// <summary>Measures how long the same listeners have been busy. Called in every frame in which at least one listener is busy.</summary>
    public void Update(float seconds)
    {
        (_busyListeners, _lastBusyListeners) = (_lastBusyListeners, _busyListeners);
        _busyListeners.Clear();
        foreach (var listener in listeners.Current)
            if (listener.IsBusy) _busyListeners.Add(listener.GetType().Name);
        if (!_busyListeners.SetEquals(_lastBusyListeners)) Restart();

        _busySeconds += seconds;
        if (_busySeconds < ListenerTimeoutDuration || _timeoutLogged) return;
        _timeoutLogged = true;
        Log.Error($"[VarnoloCoreService] Same listeners have been busy for {ListenerTimeoutDuration} seconds. Stuck listeners: {string.Join(", ", _busyListeners)}");
    }
}
