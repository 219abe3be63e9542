namespace Varnolo.Match.Engine;

/// <summary>Reports listeners that hold a match up for too long. It says so once; it cannot free them.</summary>
internal sealed class BusyWatch(ListenerList<IMoveListener> listeners)
{
    private const float ListenerTimeoutDuration = 30;

    private int _lastBusyListeners;
    private float _time;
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

    /// <summary>Somebody made a move, or nobody is busy: the waiting starts anew.</summary>
    public void Restart() => (_time, _timeoutLogged) = (0, false);

    public void Update(float seconds)
    {
        var busy = 0;
        foreach (var listener in listeners.Current)
            if (listener.IsBusy) busy += listener.GetType().GetHashCode();
        if (busy != _lastBusyListeners) Restart();
        _lastBusyListeners = busy;

        _time += seconds;
        if (busy == 0 || _time < ListenerTimeoutDuration || _timeoutLogged) return;
        _timeoutLogged = true;
        var names = listeners.Current.ToArray().Where(static listener => listener.IsBusy).Select(static listener => listener.GetType().Name).Distinct();
        Log.Error($"[VarnoloCoreService] Same listeners have been busy for {ListenerTimeoutDuration} seconds. Stuck listeners: {string.Join(", ", names)}");
    }
}
