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
/// A node on a map that shows one of three pages: locked, unlocked or completed. It's unlocked if its own conditions are met and the player has reached it.
/// Only components in Varnolo.Shelf derive from it. The levels and chests on the game's map are <see cref="SagaNode"/> and <see cref="SagaChestNode"/>.
/// </summary>
internal abstract partial class MapNodeDisplay : StageletServiceReceiver, ButtonAnimatable.StatusProvider, ButtonAnimatable.Handler
{
    private const float SecondsBeforeCompleted = .1f;

    [Injected] private partial ITrackingManager TrackingManager { get; }

    private bool _isReached, _wasUnlockedWhileHidden;

    /// <summary>Raised when <see cref="ShowUnlock"/> has opened the node.</summary>
    public event Action? OnUnlock;

    /// <summary>Raised when a node that was unlocked while hidden becomes visible.</summary>
    public event Action? OnDisabledUnlock;

    public required Page Locked { get; init; }
    public required Page Unlocked { get; init; }
    public required Page Completed { get; init; }

    /// <summary>The padlock on the node until it is unlocked, or null if the node has none.</summary>
    public LockDisplay? LockDisplay => field ??= Node.GetBelow<LockDisplay>(onlyActive: false);

    /// <summary>Whether the node is unlocked: its own conditions are met, and the player has reached it.</summary>
    public bool IsAvailableOnMap => IsAvailable() && _isReached;

    // The state at the last update.
    public bool WasAvailableOnMap { get; set; } = true;
    public bool WasCompleted { get; set; } = true;

    public Vector2 MapPosition => Node.WorldPosition;

    /// <summary>Whether the map should scroll to this node.</summary>
    public bool ShouldScrollTo { get; private set; }

    public void UpdateDisplay() => UpdateDisplay(_isReached);

    /// <param name="isReached">Whether the player has reached this node on the map.</param>
    public void UpdateDisplay(bool isReached)
    {
        _isReached = isReached;
        var isAvailableOnMap = IsAvailableOnMap;
        var isCompleted = IsCompleted();
        var isNewlyAvailable = isAvailableOnMap && !WasAvailableOnMap;
        var isNewlyCompleted = isCompleted && !WasCompleted;
        OnUpdateDisplay();
        if (isNewlyAvailable && TransitionToUnlocked()) OnDisplayAvailableOnMap();
        else if (isNewlyCompleted && TransitionToCompleted()) OnDisplayCompleted();
        else SetActivePage();
        ShouldScrollTo = isAvailableOnMap && WasAvailableOnMap;
        WasCompleted = isCompleted;
        WasAvailableOnMap = isAvailableOnMap;
    }

    public Page GetActivePage()
    {
        if (!IsAvailableOnMap) return Locked;
        return IsCompleted() ? Completed : Unlocked;
    }

    public void SetActivePage() => GetActivePage().Set();

    /// <summary>Animates that the player has reached the node.</summary>
    public void ShowUnlock()
    {
        _isReached = true;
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
        if (_isReached) OnOpenNode();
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

    /// <summary>Called when the player taps the node after they have reached it.</summary>
    protected abstract void OnOpenNode();

    /// <summary>Called at every update, before the page changes.</summary>
    protected abstract void OnUpdateDisplay();

    /// <summary>Called after <see cref="ShowUnlock"/> has opened the padlock and the page.</summary>
    protected virtual void OnUnlockDisplay() { }

    /// <summary>Whether a newly unlocked node is animated. Otherwise, only its page changes.</summary>
    protected virtual bool TransitionToUnlocked() => true;

    /// <summary>Animates a newly unlocked node, if <see cref="TransitionToUnlocked"/> allows it.</summary>
    protected virtual void OnDisplayAvailableOnMap() { }

    /// <summary>Whether a newly completed node is animated. Otherwise, only its page changes.</summary>
    protected virtual bool TransitionToCompleted() => true;

    /// <summary>Animates a newly completed node, if <see cref="TransitionToCompleted"/> allows it.</summary>
    protected virtual void OnDisplayCompleted() => Callback.After(SecondsBeforeCompleted).Then(() => GetActivePage().GoTo());

    protected override void OnEnable()
    {
        if (!_wasUnlockedWhileHidden) return;
        _wasUnlockedWhileHidden = false;
        OnDisabledUnlock?.Invoke();
    }
}
