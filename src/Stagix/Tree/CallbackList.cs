using System.Numerics;

namespace Stagix;

/// <summary>
/// Components that receive the same callback, in the order in which they were enabled. The list may change while it is being called: removed components are
/// skipped immediately, and added ones are first called in the next run.
/// </summary>
internal sealed class CallbackList
{
    private readonly List<Stagelet?> _stagelets = [];
    private bool _hasGaps;

    public void Add(Stagelet stagelet) => _stagelets.Add(stagelet);

    public void Remove(Stagelet stagelet)
    {
        var index = _stagelets.IndexOf(stagelet);
        if (index < 0) return;
        _stagelets[index] = null;
        _hasGaps = true;
    }

    public void Run(Action<Stagelet> call)
    {
        var count = _stagelets.Count;
        for (var i = 0; i < count; i++)
            if (_stagelets[i] is { } stagelet)
                call(stagelet);

        if (!_hasGaps) return;
        _stagelets.RemoveAll(static stagelet => stagelet == null);
        _hasGaps = false;
    }
}

/// <summary>The running components of one stage, grouped by the callbacks that they receive.</summary>
internal sealed class CallbackLists
{
    private static readonly Callbacks[] All = [.. Enum.GetValues<Callbacks>().Where(static callback => callback != Callbacks.None)];

    private readonly CallbackList[] _lists = [.. All.Select(static _ => new CallbackList())];
    private readonly Queue<Stagelet> _starting = new();

    public void Add(Stagelet stagelet, Callbacks callbacks)
    {
        if (!stagelet.IsStarted) _starting.Enqueue(stagelet);
        for (var i = 0; i < _lists.Length; i++)
            if ((callbacks & All[i]) != 0) _lists[i].Add(stagelet);
    }

    public void Remove(Stagelet stagelet, Callbacks callbacks)
    {
        for (var i = 0; i < _lists.Length; i++)
            if ((callbacks & All[i]) != 0) _lists[i].Remove(stagelet);
    }

    /// <summary>Starts all components that have been added since the last call.</summary>
    public void Start()
    {
        while (_starting.TryDequeue(out var stagelet))
            stagelet.CallStart();
    }

    public void FixedUpdate() => Run(Callbacks.FixedUpdate, static stagelet => stagelet.CallFixedUpdate());
    public void Update() => Run(Callbacks.Update, static stagelet => stagelet.CallUpdate());
    public void LateUpdate() => Run(Callbacks.LateUpdate, static stagelet => stagelet.CallLateUpdate());
    public void FocusChanged(bool focused) => Run(Callbacks.OnFocusChanged, stagelet => stagelet.CallFocusChanged(focused));
    public void Paused(bool paused) => Run(Callbacks.OnPaused, stagelet => stagelet.CallPaused(paused));
    public void Quit() => Run(Callbacks.OnQuit, static stagelet => stagelet.CallQuit());

    private void Run(Callbacks callback, Action<Stagelet> call)
    {
        Start();
        _lists[BitOperations.Log2((uint)callback)].Run(call);
    }
}
