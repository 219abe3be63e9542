using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>
/// Shows one view of a group at a time and swaps them, one after the other or both at once. Its owner updates it in
/// every frame.
/// </summary>
public sealed class ViewController<TEnum> where TEnum : struct, Enum
{
    private static readonly string Name = $"[ViewController-{typeof(TEnum).Name}]";

    private readonly Dictionary<TEnum, IView<TEnum>> _views = [];
    private IView<TEnum>? _exitingState, _incomingState;

    public ViewController(IEnumerable<IView<TEnum>> views, TEnum start)
    {
        foreach (var view in views)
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
        ChangeState(Get(start), immediate: true);
    }

    public IView<TEnum>? CurrentState { get; private set; }

    /// <summary>The value 0 while one view has yet to leave before the next comes.</summary>
    public TEnum CurrentView => CurrentState?.ViewType ?? default;

    public bool IsTransitioning => _exitingState != null || CurrentState?.IsTransitioning == true;

    public IView<TEnum> Get(TEnum view) => _views[view];

    /// <param name="immediate">Both move at the same time; otherwise the new view waits until the old one is gone.</param>
    public void Show(TEnum view, bool immediate)
    {
        if (TryFind(view, out var found)) ChangeState(found, immediate);
    }

    public void Show(TEnum view, Clip? onClip, Clip? offClip, bool immediate)
    {
        if (!TryFind(view, out var found)) return;
        CurrentState?.SetAnimationClips(onClip, offClip);
        found.SetAnimationClips(onClip, offClip);
        ChangeState(found, immediate);
    }

    public void UpdateViewController()
    {
        // A view that leaves may take longer than the next one needs to come.
        foreach (var view in _views.Values)
            if (view != CurrentState && view.IsTransitioning) view.UpdateState();
        CurrentState?.UpdateState();
    }

    private bool TryFind(TEnum view, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out IView<TEnum>? found)
    {
        if (_views.TryGetValue(view, out found)) return true;
        Log.Error($"{Name} No View! ({view})");
        return false;
    }

    private void ChangeState(IView<TEnum> next, bool immediate)
    {
        if (next == CurrentState) return;
        if (_exitingState != null)
        {
            Log.Info($"{Name} interrupting ({_exitingState.GetType().Name})");
            return;
        }

        var isNow = immediate || CurrentState == null;
        _exitingState = CurrentState;
        (CurrentState, _incomingState) = (isNow ? next : null, isNow ? null : next);
        _exitingState?.ExitState();
        if (isNow) next.EnterState();
        Log.Info($"{Name} Showing ({next.GetType().Name})");
    }

    private void ShowIncoming()
    {
        if (_incomingState == null) return;
        (CurrentState, _incomingState) = (_incomingState, null);
        CurrentState.EnterState();
    }
}
