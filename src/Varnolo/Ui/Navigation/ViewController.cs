using System.Diagnostics.CodeAnalysis;
using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>
/// Shows one view of a group at a time. When it changes, the old view can disappear before or while the new one appears. Requests made while a view is
/// disappearing have to wait, and only the last one counts. The owner must update the controller every frame.
/// </summary>
public sealed class ViewController<TEnum> where TEnum : struct, Enum
{
    private static readonly string Name = $"[ViewController-{typeof(TEnum).Name}]";

    private readonly Dictionary<TEnum, IView<TEnum>> _views = [];

    /// <summary>The previous view, until the current one has appeared.</summary>
    private IView<TEnum>? _oldView;

    /// <summary>The next view, while it waits for the old one to disappear.</summary>
    private IView<TEnum>? _waitingView;

    /// <summary>Whether the old view stays until the current one is painted.</summary>
    private bool _isExitPending;

    /// <summary>The last request that came during a change.</summary>
    private Action? _pendingRequest;

    /// <param name="start">The first view. If there is no such view, the region starts empty.</param>
    public ViewController(IEnumerable<IView<TEnum>> views, TEnum start)
    {
        // Copy the views first. Initialising a view adds nodes to the tree, and the list may be the result of a lazy search of that tree.
        foreach (var view in views.ToArray())
        {
            if (!_views.TryAdd(view.ViewType, view))
            {
                Log.Error($"{Name} Duplicate Views! ({view.ViewType})");
                break;
            }
            view.OnTransitionOnCompleted += () => _oldView = null;
            view.OnTransitionOffCompleted += () =>
            {
                if (view == _oldView) ShowWaitingView();
            };
            view.Init();
        }
        ChangeState(Get(Has(start) ? start : default), immediate: true);
    }

    public IView<TEnum>? CurrentState { get; private set; }

    /// <summary>The visible view. While the old view disappears before the next one, this is the default value.</summary>
    public TEnum CurrentView => CurrentState?.ViewType ?? default;

    public bool IsTransitioning => _oldView != null || CurrentState?.IsTransitioning == true;

    public IView<TEnum> Get(TEnum view) => _views[view];

    public bool Has(TEnum view) => _views.ContainsKey(view);

    /// <summary>Shows a view. Returns false if it doesn't exist.</summary>
    /// <param name="immediate">Whether the new view appears while the old one disappears. Otherwise it waits until the old one has gone.</param>
    public bool Show(TEnum view, bool immediate)
    {
        if (!TryFind(view, out var found)) return false;
        if (TryPostpone(found, () => Show(view, immediate))) return true;
        ChangeState(found, immediate);
        return true;
    }

    /// <summary>Like <see cref="Show(TEnum, bool)"/>, but with the given animations.</summary>
    public bool Show(TEnum view, Clip? onClip, Clip? offClip, bool immediate)
    {
        if (!TryFind(view, out var found)) return false;
        if (TryPostpone(found, () => Show(view, onClip, offClip, immediate))) return true;
        CurrentState?.SetAnimationClips(onClip, offClip);
        found.SetAnimationClips(onClip, offClip);
        ChangeState(found, immediate);
        return true;
    }

    public void UpdateViewController()
    {
        if (_isExitPending && CurrentState?.IsBeingPainted != true) BeginExit();

        // Also update old views, which may take longer to disappear than the new one to appear.
        foreach (var view in _views.Values)
            if (view != CurrentState && view.IsTransitioning) view.UpdateState();
        CurrentState?.UpdateState();

        if (_pendingRequest == null || IsTransitioning) return;
        var request = _pendingRequest;
        _pendingRequest = null;
        request();
    }

    private bool TryFind(TEnum view, [NotNullWhen(true)] out IView<TEnum>? found)
    {
        if (_views.TryGetValue(view, out found)) return true;
        Log.Error($"{Name} No View! ({view})");
        return false;
    }

    /// <summary>Keeps a request for later if a change is in progress. In any case, it replaces the previous request.</summary>
    private bool TryPostpone(IView<TEnum> next, Action request)
    {
        _pendingRequest = null;
        var isChanging = _oldView != null;
        if (!isChanging) return false;
        var isAlreadyComing = next == (_waitingView ?? CurrentState);
        if (!isAlreadyComing) _pendingRequest = request;
        return true;
    }

    private void ChangeState(IView<TEnum> next, bool immediate)
    {
        if (next == CurrentState) return;
        _oldView = CurrentState;
        if (immediate || _oldView == null)
        {
            CurrentState = next;
            _waitingView = null;
            next.EnterState();
            _isExitPending = next.IsBeingPainted;
            if (!_isExitPending) BeginExit();
        }
        else
        {
            CurrentState = null;
            _waitingView = next;
            BeginExit();
        }
        Log.Info($"{Name} Showing ({next.GetType().Name})");
    }

    private void BeginExit()
    {
        _isExitPending = false;
        _oldView?.ExitState();
    }

    private void ShowWaitingView()
    {
        if (_waitingView == null) return;
        CurrentState = _waitingView;
        _waitingView = null;
        CurrentState.EnterState();
    }
}
