using System.Numerics;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Map;

/// <summary>
/// A node that shows one of three pages: locked, unlocked or completed. Only components in Varnolo.Shelf derive from it. The levels and chests on the game's
/// map are <see cref="SagaNode"/> and <see cref="SagaChestNode"/>.
/// </summary>
internal abstract partial class MapNodeDisplay : StageletServiceReceiver, ButtonAnimatable.StatusProvider, ButtonAnimatable.Handler
{
    private const float SecondsBeforeCompleted = .1f;

    [Injected] private partial ITrackingManager TrackingManager { get; }

    private bool _isNodeReachedOnMap, _wasUnlockedWhileHidden;

    public event Action? OnUnlock;

    /// <summary>Raised when a node that was unlocked while hidden becomes visible.</summary>
    public event Action? OnDisabledUnlock;

    public required Page Locked { get; init; }
    public required Page Unlocked { get; init; }
    public required Page Completed { get; init; }

    /// <summary>The padlock on the node until it is unlocked, or null if the node has none.</summary>
    public LockDisplay? LockDisplay => field ??= Node.GetBelow<LockDisplay>(onlyActive: false);

    /// <summary>Whether the node was available at the last update.</summary>
    public bool WasAvailableOnMap { get; set; } = true;
    public bool WasCompleted { get; set; } = true;

    public bool IsAvailableOnMap => IsAvailable() && _isNodeReachedOnMap;

    public Vector2 MapPosition => Node.WorldPosition;

    /// <summary>Whether the map should scroll to this node.</summary>
    public bool ShouldScrollTo { get; private set; }

    public void UpdateDisplay() => UpdateDisplay(_isNodeReachedOnMap);

    /// <param name="isReached">Whether the player has reached this node on the map.</param>
    public void UpdateDisplay(bool isReached)
    {
        _isNodeReachedOnMap = isReached;
        var isOnMap = IsAvailableOnMap;
        var isCompleted = IsCompleted();
        OnUpdateDisplay();
        if (isOnMap && !WasAvailableOnMap && TransitionToUnlocked()) OnDisplayAvailableOnMap();
        else if (isCompleted && !WasCompleted && TransitionToCompleted()) OnDisplayCompleted();
        else SetActivePage();
        ShouldScrollTo = isOnMap && WasAvailableOnMap;
        WasCompleted = isCompleted;
        WasAvailableOnMap = isOnMap;
    }

    public Page GetActivePage()
    {
        if (!IsAvailableOnMap) return Locked;
        return IsCompleted() ? Completed : Unlocked;
    }

    public void SetActivePage() => GetActivePage().Set();

    public void ShowUnlock()
    {
        _isNodeReachedOnMap = true;
        var padlockOpened = LockDisplay?.Unlock() ?? Callback.Instant;
        padlockOpened.Then(() => GetActivePage().GoTo().Then(AnnounceUnlock));
    }

    private void AnnounceUnlock()
    {
        OnUnlock?.Invoke();
        if (!Node.ActiveInTree) _wasUnlockedWhileHidden = true;
        Node.GetAbove<MapDisplay>()?.TriggerMapNodeUnlockListeners(this);
        OnUnlockDisplay();
    }

    public void OnTapNode()
    {
        // The tap may be the first thing that the player does in this session.
        TrackingManager.LogSessionStart();
        if (_isNodeReachedOnMap) OnOpenNode();
    }

    public void FocusAsActive() => Unlocked.Node.GetBelow<Animatable>()?.Play();

    public virtual ButtonAnimatable.Status GetStatus() => Locked.IsShowing() ? ButtonAnimatable.Status.Disabled : ButtonAnimatable.Status.Normal;

    /// <summary>Shakes the padlock of a locked node. Returns false, so that the button plays its own animation as well.</summary>
    public virtual bool OnPlayButtonAnimation(ButtonAnimatable buttonAnimatable)
    {
        if (GetStatus() == ButtonAnimatable.Status.Disabled) LockDisplay?.ShowLocked();
        return false;
    }

    /// <summary>Whether the node's own conditions are met. The player may still have to reach it on the map.</summary>
    protected abstract bool IsAvailable();
    protected abstract bool IsCompleted();

    /// <summary>Whether to animate that the node has become available. Otherwise, it changes its page immediately.</summary>
    protected virtual bool TransitionToUnlocked() => true;

    /// <summary>Whether to animate that the node has been completed. Otherwise, it changes its page immediately.</summary>
    protected virtual bool TransitionToCompleted() => true;
    protected virtual void OnDisplayCompleted() => Callback.After(SecondsBeforeCompleted).Then(() => GetActivePage().GoTo());
    protected virtual void OnDisplayAvailableOnMap() { }
    protected abstract void OnOpenNode();
    protected abstract void OnUpdateDisplay();
    protected virtual void OnUnlockDisplay() { }

    protected override void OnEnable()
    {
        if (!_wasUnlockedWhileHidden) return;
        _wasUnlockedWhileHidden = false;
        OnDisabledUnlock?.Invoke();
    }
}
