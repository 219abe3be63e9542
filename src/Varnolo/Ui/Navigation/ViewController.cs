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

    /// <summary>What a change from the old view to the new one is waiting for.</summary>
    private enum WaitingFor
    {
        Nothing,

        /// <summary>The old view stays until the new one is painted.</summary>
        Painting,

        /// <summary>The new view only appears when the old one has gone.</summary>
        OldView,
    }

    private readonly Dictionary<TEnum, IView<TEnum>> _views = [];

    /// <summary>The latest view. It may still be waiting to appear.</summary>
    private IView<TEnum>? _newView;

    /// <summary>The view before it, until the new one has appeared. Null if no change is in progress.</summary>
    private IView<TEnum>? _oldView;

    private WaitingFor _waitingFor;

    /// <summary>The last request that came during a change.</summary>
    private Action? _pendingRequest;

    /// <param name="start">The first view. If it doesn't exist, the region starts with the view for the default value, which is usually empty.</param>
    public ViewController(IEnumerable<IView<TEnum>> views, TEnum start)
    {
        // Copy the views first. Initialising a view adds nodes to the tree, and the list may be the result of a lazy search of that tree.
        foreach (var view in views.ToArray())
        {
            if (!_views.TryAdd(view.ViewType, view))
            {
                Log.Error($"{Name} Duplicate Views! ({view.ViewType})");
                // This also leaves out the remaining views, so the mistake can't go unnoticed.
                break;
            }
            view.OnTransitionOnCompleted += () => OnShown(view);
            view.OnTransitionOffCompleted += () => OnHidden(view);
            view.Init();
        }
        ChangeState(Get(Has(start) ? start : default), immediate: true);
    }

    /// <summary>The visible view. Null while the old one disappears before the next one appears.</summary>
    public IView<TEnum>? CurrentState => _waitingFor == WaitingFor.OldView ? null : _newView;

    /// <summary>The value of the visible view, or the default value if there is none.</summary>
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

    /// <summary>
    /// Shows another view instead of the one that waits until the old one has gone. Returns false if none is waiting, or if the other view is the old one, which
    /// can't return before it has gone.
    /// </summary>
    public bool TryReplaceWaiting(TEnum view)
    {
        if (_waitingFor != WaitingFor.OldView || Get(view) == _oldView) return false;
        _newView = Get(view);
        return true;
    }

    public void UpdateViewController()
    {
        if (_waitingFor == WaitingFor.Painting && !_newView!.IsBeingPainted)
        {
            _waitingFor = WaitingFor.Nothing;
            _oldView?.ExitState();
        }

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

    /// <summary>Returns whether a request must wait, because a change is in progress. It then replaces the request that was waiting before.</summary>
    private bool TryPostpone(IView<TEnum> next, Action request)
    {
        var isChanging = _oldView != null;
        // The view that is already appearing needs no second request. The controller simply stays with it.
        var isAlreadyComing = next == _newView;
        _pendingRequest = isChanging && !isAlreadyComing ? request : null;
        return isChanging;
    }

    private void ChangeState(IView<TEnum> next, bool immediate)
    {
        if (next == CurrentState) return;
        _oldView = CurrentState;
        _newView = next;
        if (immediate || _oldView == null) ShowWithoutGap(next);
        else
        {
            _waitingFor = WaitingFor.OldView;
            _oldView.ExitState();
        }
        Log.Info($"{Name} Showing ({next.GetType().Name})");
    }

    /// <summary>Shows the next view at once. The old one disappears at the same time or, if the next one must be painted first, after that.</summary>
    private void ShowWithoutGap(IView<TEnum> next)
    {
        _waitingFor = WaitingFor.Nothing;
        next.EnterState();
        if (next.IsBeingPainted) _waitingFor = WaitingFor.Painting;
        else _oldView?.ExitState();
    }

    /// <summary>Called when a view has disappeared. If the new view was waiting for that, it appears now.</summary>
    private void OnHidden(IView<TEnum> view)
    {
        if (view != _oldView || _waitingFor != WaitingFor.OldView) return;
        _waitingFor = WaitingFor.Nothing;
        _newView!.EnterState();
    }

    /// <summary>Called when a view has appeared. If another one has already replaced it, it must still disappear.</summary>
    private void OnShown(IView<TEnum> view)
    {
        if (view == _newView) _oldView = null;
    }
}
