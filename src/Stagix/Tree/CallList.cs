namespace Stagix;

/// <summary>
/// Components that wait for one callback, in the order in which they were enabled. The list may change while it
/// runs: who leaves is skipped at once, who joins is called from the next run on.
/// </summary>
internal sealed class CallList
{
    private readonly List<Stagelet?> _waiting = [];
    private bool _hasGaps;

    public void Add(Stagelet stagelet) => _waiting.Add(stagelet);

    public void Remove(Stagelet stagelet)
    {
        var index = _waiting.IndexOf(stagelet);
        if (index < 0) return;
        _waiting[index] = null;
        _hasGaps = true;
    }

    public void Run(Action<Stagelet> call)
    {
        var count = _waiting.Count;
        for (var i = 0; i < count; i++)
            if (_waiting[i] is { } stagelet)
                call(stagelet);

        if (!_hasGaps) return;
        _waiting.RemoveAll(static stagelet => stagelet == null);
        _hasGaps = false;
    }
}

/// <summary>Who is called when: the components of one stage that are running.</summary>
internal sealed class CallLists
{
    private readonly CallList _fixedUpdate = new();
    private readonly CallList _update = new();
    private readonly CallList _lateUpdate = new();
    private readonly CallList _all = new();
    private readonly Queue<Stagelet> _starting = new();

    public void Add(Stagelet stagelet, Callbacks callbacks)
    {
        if (!stagelet.IsStarted) _starting.Enqueue(stagelet);
        _all.Add(stagelet);
        if (callbacks.HasFlag(Callbacks.FixedUpdate)) _fixedUpdate.Add(stagelet);
        if (callbacks.HasFlag(Callbacks.Update)) _update.Add(stagelet);
        if (callbacks.HasFlag(Callbacks.LateUpdate)) _lateUpdate.Add(stagelet);
    }

    public void Remove(Stagelet stagelet, Callbacks callbacks)
    {
        _all.Remove(stagelet);
        if (callbacks.HasFlag(Callbacks.FixedUpdate)) _fixedUpdate.Remove(stagelet);
        if (callbacks.HasFlag(Callbacks.Update)) _update.Remove(stagelet);
        if (callbacks.HasFlag(Callbacks.LateUpdate)) _lateUpdate.Remove(stagelet);
    }

    public void Start()
    {
        while (_starting.TryDequeue(out var stagelet))
            stagelet.CallStart();
    }

    public void FixedUpdate() => _fixedUpdate.Run(static stagelet => stagelet.CallFixedUpdate());
    public void Update() => _update.Run(static stagelet => stagelet.CallUpdate());
    public void LateUpdate() => _lateUpdate.Run(static stagelet => stagelet.CallLateUpdate());
    public void All(Action<Stagelet> call) => _all.Run(call);
}
