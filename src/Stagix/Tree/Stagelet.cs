using System.Collections;
using System.Collections.Concurrent;

namespace Stagix;

/// <summary>
/// A component on a node. It wakes once when its node first becomes active on a stage, starts before its first
/// update, and is updated as long as it is enabled and its node is active in the tree.
/// </summary>
public abstract class Stagelet : StageListener
{
    private static readonly ConcurrentDictionary<Type, Callbacks> Overridden = new();

    private readonly Callbacks _callbacks;
    private Stagenode? _node;
    private bool _enabled = true;
    private List<Stageroutine>? _routines;
    private List<IDisposable>? _disposables;
    private HashSet<string>? _failedCallbacks;

    protected Stagelet() => _callbacks = Overridden.GetOrAdd(GetType(), static (_, it) => it.FindOverridden(), this);

    public Stagenode Node => _node ?? throw new InvalidOperationException($"[{GetType().Name}] is not on a node yet");

    public Stage Stage => Node.Stage ?? throw new InvalidOperationException($"[{GetType().Name}] is not on a stage yet");

    public bool IsOnNode => _node != null;

    /// <summary>Whether the component itself is enabled. To run, it also needs an active node.</summary>
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value) return;
            _enabled = value;
            if (_node is { ActiveInTree: true, Stage: { } stage })
                SetRunning(value, stage);
        }
    }

    /// <summary>True from <see cref="OnEnable"/> to <see cref="OnDisable"/>.</summary>
    public bool IsRunning { get; private set; }

    internal bool IsAwake { get; private set; }
    internal bool IsStarted { get; private set; }

    protected virtual void Awake() { }
    protected virtual void OnEnable() { }
    protected virtual void Start() { }
    protected virtual void OnDisable() { }
    protected virtual void OnDestroy() { }

    /// <summary>Called when the node or one of its ancestors has been moved to another parent.</summary>
    protected virtual void OnParentChanged() { }

    protected virtual void OnChildrenChanged() { }

    /// <summary>Runs a routine until it is done or stopped, or until its node is deactivated or destroyed.</summary>
    public Stageroutine StartRoutine(IEnumerator steps)
    {
        var routine = new Stageroutine(this, steps);
        if (IsDestroyed || !Node.ActiveInTree)
        {
            routine.Stop();
            return routine;
        }
        (_routines ??= []).Add(routine);
        Stage.Routines.Start(routine);
        return routine;
    }

    public void StopRoutines()
    {
        if (_routines == null) return;
        foreach (var routine in _routines.ToArray())
            routine.Stop();
    }

    /// <summary>Removes the component from its node at the end of the frame.</summary>
    public void Destroy()
    {
        if (_node?.Stage is { } stage) stage.DestroyLater(this);
        else DestroyNow();
    }

    public void DestroyNow()
    {
        if (IsDestroyed) return;
        var node = _node;
        End();
        node?.Forget(this);
    }

    /// <summary>Disposes objects, such as subscriptions, when this component is destroyed. If it already has been, disposes them immediately.</summary>
    protected internal void Own(params ReadOnlySpan<IDisposable> disposables)
    {
        if (IsDestroyed) DisposeAll([.. disposables]);
        else (_disposables ??= []).AddRange(disposables);
    }

    internal void Forget(Stageroutine routine) => _routines?.Remove(routine);

    internal void AttachTo(Stagenode node)
    {
        if (_node != null) throw new InvalidOperationException($"[{GetType().Name}] is already on the node '{_node.Name}'");
        _node = node;
    }

    /// <summary>Runs the component, because its node has become active. Wakes it the first time.</summary>
    internal void Activate(Stage stage)
    {
        if (IsDestroyed) return;
        if (!IsAwake)
        {
            IsAwake = true;
            Call(static it => it.Awake(), nameof(Awake));
        }
        // Awake may have disabled the component or deactivated its node.
        if (_enabled && _node!.ActiveInTree) SetRunning(true, stage);
    }

    /// <summary>Stops the component, because its node has been deactivated. Its routines are stopped even if it was already disabled.</summary>
    internal void Deactivate(Stage stage)
    {
        SetRunning(false, stage);
        StopRoutines();
    }

    /// <summary>Disables the component, stops its routines and destroys it.</summary>
    internal void End()
    {
        if (IsDestroyed) return;
        if (_node?.Stage is { } stage) SetRunning(false, stage);
        // OnDisable may already have destroyed the component.
        if (IsDestroyed) return;
        IsDestroyed = true;
        StopRoutines();
        if (IsAwake) Call(static it => it.OnDestroy(), nameof(OnDestroy));
        if (_disposables != null) DisposeAll(_disposables);
    }

    internal void CallStart()
    {
        if (IsStarted || !IsRunning) return;
        IsStarted = true;
        Call(static it => it.Start(), nameof(Start));
    }

    internal void CallFixedUpdate() => Call(static it => it.FixedUpdate(), nameof(FixedUpdate));
    internal void CallUpdate() => Call(static it => it.Update(), nameof(Update));
    internal void CallLateUpdate() => Call(static it => it.LateUpdate(), nameof(LateUpdate));

    // Only notify running components of changes in the tree. None are running while it is being built.
    internal void CallParentChanged()
    {
        if (IsRunning) Call(static it => it.OnParentChanged(), nameof(OnParentChanged));
    }

    internal void CallChildrenChanged()
    {
        if (IsRunning) Call(static it => it.OnChildrenChanged(), nameof(OnChildrenChanged));
    }

    internal void CallFocusChanged(bool focused) => Call(it => it.OnFocusChanged(focused), nameof(OnFocusChanged));
    internal void CallPaused(bool paused) => Call(it => it.OnPaused(paused), nameof(OnPaused));
    internal void CallQuit() => Call(static it => it.OnQuit(), nameof(OnQuit));

    /// <summary>
    /// Returns the callbacks that the component's type overrides. Compares delegates, because reflection would take a hundred times as long, and a screen adds
    /// hundreds of types at once.
    /// </summary>
    private Callbacks FindOverridden()
    {
        var overridden = Callbacks.None;
        if (FixedUpdate != (Action)base.FixedUpdate) overridden |= Callbacks.FixedUpdate;
        if (Update != (Action)base.Update) overridden |= Callbacks.Update;
        if (LateUpdate != (Action)base.LateUpdate) overridden |= Callbacks.LateUpdate;
        if (OnFocusChanged != (Action<bool>)base.OnFocusChanged) overridden |= Callbacks.OnFocusChanged;
        if (OnPaused != (Action<bool>)base.OnPaused) overridden |= Callbacks.OnPaused;
        if (OnQuit != (Action)base.OnQuit) overridden |= Callbacks.OnQuit;
        return overridden;
    }

    private void DisposeAll(List<IDisposable> disposables)
    {
        foreach (var disposable in disposables) Call(_ => disposable.Dispose(), nameof(Own));
        _disposables = null;
    }

    /// <summary>Starts or stops the callbacks for frames, and notifies the component.</summary>
    private void SetRunning(bool running, Stage stage)
    {
        if (IsRunning == running || !IsAwake) return;
        IsRunning = running;
        if (running)
        {
            stage.Calls.Add(this, _callbacks);
            Call(static it => it.OnEnable(), nameof(OnEnable));
        }
        else
        {
            stage.Calls.Remove(this, _callbacks);
            Call(static it => it.OnDisable(), nameof(OnDisable));
        }
    }

    /// <summary>Runs a callback. A component that fails must not affect the others or end the frame.</summary>
    private void Call(Action<Stagelet> callback, string name)
    {
        try
        {
            callback(this);
        }
        catch (Exception exception)
        {
            Fail(exception, name);
        }
    }

    /// <summary>Logs a failed callback, but only the first time, because a callback that fails every frame would flood the log.</summary>
    internal void Fail(Exception exception, string callback)
    {
        if ((_failedCallbacks ??= []).Add(callback)) Log.Exception(exception, $"[{GetType().Name}] {callback} failed on '{_node?.Name}'");
    }
}
