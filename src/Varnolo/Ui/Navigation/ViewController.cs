using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>
/// Shows one view of a group at a time and swaps them, one after the other or both at once. What is asked for while a
/// view leaves waits until then; only the last wish counts. Its owner updates it in every frame.
/// </summary>
public sealed class ViewController<TEnum> where TEnum : struct, Enum
{
    private static readonly string Name = $"[ViewController-{typeof(TEnum).Name}]";

    private readonly Dictionary<TEnum, IView<TEnum>> _views = [];
    private IView<TEnum>? _exitingState, _incomingState;
    private bool _isExitPending;
    private Action? _waiting;

    /// <param name="start">The first view; without one, the region begins empty.</param>
    public ViewController(IEnumerable<IView<TEnum>> views, TEnum start)
    {
        // Views furnish their nodes, which may be what is being searched here.
        foreach (var view in views.ToArray())
        {
            if (!_views.TryAdd(view.ViewType, view))
            {
                Log.Error($"{Name} Duplicate Views! ({view.ViewType})");
                break;
            }
            view.OnTransitionOnCompleted += () => _exitingState = null;
            view.OnTransitionOffCompleted += () =>
            {
                if (view == _exitingState) ShowIncoming();
            };
            view.Init();
        }
        ChangeState(Get(Has(start) ? start : default), immediate: true);
    }

    public IView<TEnum>? CurrentState { get; private set; }

    /// <summary>The value 0 while one view has yet to leave before the next comes.</summary>
    public TEnum CurrentView => CurrentState?.ViewType ?? default;

    public bool IsTransitioning => _exitingState != null || CurrentState?.IsTransitioning == true;

    public IView<TEnum> Get(TEnum view) => _views[view];

    public bool Has(TEnum view) => _views.ContainsKey(view);

    /// <summary>Answers whether there is such a view.</summary>
    /// <param name="immediate">Both move at the same time; otherwise the new view waits until the old one is gone.</param>
    public bool Show(TEnum view, bool immediate)
    {
        if (!TryFind(view, out var found)) return false;
        if (!HasToWait(found, () => Show(view, immediate))) ChangeState(found, immediate);
        return true;
    }

    public bool Show(TEnum view, Clip? onClip, Clip? offClip, bool immediate)
    {
        if (!TryFind(view, out var found)) return false;
        if (HasToWait(found, () => Show(view, onClip, offClip, immediate))) return true;
        CurrentState?.SetAnimationClips(onClip, offClip);
        found.SetAnimationClips(onClip, offClip);
        ChangeState(found, immediate);
        return true;
    }

    public void UpdateViewController()
    {
        if (_isExitPending && CurrentState?.IsBeingPainted != true) BeginExit();

        // A view that leaves may take longer than the next one needs to come.
        foreach (var view in _views.Values)
            if (view != CurrentState && view.IsTransitioning) view.UpdateState();
        CurrentState?.UpdateState();

        if (_waiting == null || IsTransitioning) return;
        var wish = _waiting;
        _waiting = null;
        wish();
    }

    private bool TryFind(TEnum view, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out IView<TEnum>? found)
    {
        if (_views.TryGetValue(view, out found)) return true;
        Log.Error($"{Name} No View! ({view})");
        return false;
    }

    private bool HasToWait(IView<TEnum> next, Action wish)
    {
        _waiting = null;
        if (_exitingState == null) return false;
        if (next != (_incomingState ?? CurrentState)) _waiting = wish;
        return true;
    }

    private void ChangeState(IView<TEnum> next, bool immediate)
    {
        if (next == CurrentState) return;

        var isNow = immediate || CurrentState == null;
        _exitingState = CurrentState;
        CurrentState = isNow ? next : null;
        _incomingState = isNow ? null : next;
        if (isNow) next.EnterState();
        // Both are to move together, and the next one may have to be painted first.
        _isExitPending = _exitingState != null;
        if (!isNow || !next.IsBeingPainted) BeginExit();
        Log.Info($"{Name} Showing ({next.GetType().Name})");
    }

    private void BeginExit()
    {
        _isExitPending = false;
        _exitingState?.ExitState();
    }

    private void ShowIncoming()
    {
        if (_incomingState == null) return;
        CurrentState = _incomingState;
        _incomingState = null;
        CurrentState.EnterState();
    }
}
