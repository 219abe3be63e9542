using Varnolo.Sound;

namespace Varnolo.Ui.Navigation;

public interface IPopupViewController
{
    Action? OnClosePopup { get; set; }
    Action<PopupMenu>? OnPopupShown { get; set; }
    PopupMenu CurrentPopup { get; }

    /// <summary>The open popup and those that appear after it, in this order.</summary>
    IReadOnlyList<PopupMenu> PopupOrder { get; }

    void Setup(ViewController<PopupMenu> popups, ViewController<PopupBackcast> backcasts, TransitionData transitionData);
    void UpdatePopupController();
    void ShowPopup(PopupMenu popup, bool clearStack, bool replaceCurrentPopup);
    void ShowPopups(IReadOnlyList<PopupMenu>? popups, bool clearStack);
    void GoBack();
    void Close(PopupMenu popup);
    void ClearPopupStack();
    void CloseAll();
    bool HasView(PopupMenu popup);
}

/// <summary>
/// Shows one popup at a time, each after the previous one has disappeared. Requested popups are queued. A popup that is covered by a newer one returns when
/// that one closes. The screen behind popups is dimmed.
/// </summary>
internal sealed class PopupViewController : IPopupViewController
{
    /// <summary>The popups that are covered by newer ones and return when those close.</summary>
    private Stack<PopupMenu> _covered = [];

    /// <summary>The queue of popups that haven't been shown yet.</summary>
    private readonly List<PopupMenu> _queue = [];
    private readonly Noise _openSound = new(UiSounds.PopupOpen), _closeSound = new(UiSounds.PopupClose);
    private ViewController<PopupMenu>? _popups;

    /// <summary>Dims the screen behind popups.</summary>
    private ViewController<PopupBackcast>? _backcasts;
    private TransitionDataSet _bounce, _fade;

    /// <summary>The popup that is visible or about to appear.</summary>
    private PopupMenu _target;

    /// <summary>Whether the visible popup disappears in the next frame.</summary>
    private bool _isClosing;

    /// <summary>Whether to go back once the current transition is over.</summary>
    private bool _pendingGoBack;

    public Action? OnClosePopup { get; set; }
    public Action<PopupMenu>? OnPopupShown { get; set; }

    /// <summary>The visible popup. None while one popup disappears before the next one appears.</summary>
    public PopupMenu CurrentPopup => _popups == null || _isClosing ? PopupMenu.None : _popups.CurrentView;

    public IReadOnlyList<PopupMenu> PopupOrder =>
        [.. ((IEnumerable<PopupMenu>)[_target, .. _covered, .. _queue]).Distinct().Where(static popup => popup != PopupMenu.None)];

    private bool IsTransitioning => _popups == null || _isClosing || _popups.IsTransitioning || _backcasts!.IsTransitioning;

    public void Setup(ViewController<PopupMenu> popups, ViewController<PopupBackcast> backcasts, TransitionData transitionData)
    {
        _popups = popups;
        _backcasts = backcasts;
        _bounce = transitionData.GetTransition(ViewTransition.Bounce);
        _fade = transitionData.GetTransition(ViewTransition.Fade);
        // A popup that is visible from the start returns after the next one, even if that one is meant to replace it.
        if (CurrentPopup != PopupMenu.None) _covered.Push(CurrentPopup);
        Log.Info($"Setup complete. Current popup state: {CurrentPopup}");
    }

    public bool HasView(PopupMenu popup) => _popups?.Has(popup) == true;

    public void ShowPopup(PopupMenu popup, bool clearStack, bool replaceCurrentPopup)
    {
        Log.Info($"ShowPopup called with: {popup}, clearStack: {clearStack}, current popup: {CurrentPopup}, replaceCurrentPopup: {replaceCurrentPopup}");
        if (!CanShow(popup)) return;
        if (clearStack) ClearPopupStack();
        if (popup == CurrentPopup)
        {
            Log.Info($"Popup {popup} is already showing, nothing to do");
            return;
        }
        // A replaced popup doesn't return when the new one closes.
        if (!replaceCurrentPopup) CoverCurrent(by: popup);

        // A repeated request moves the popup to the front of the queue.
        var wasInQueue = _queue.Remove(popup);
        if (wasInQueue) _queue.Insert(0, popup);
        else _queue.Add(popup);
        TryShowNextPendingPopup();
    }

    public void ShowPopups(IReadOnlyList<PopupMenu>? popups, bool clearStack)
    {
        Log.Info($"ShowPopups called with {popups?.Count ?? 0} popups, clearStack: {clearStack}, current popup: {CurrentPopup}");
        PopupMenu[] newPopups = [.. (popups ?? []).Where(CanShow)];
        if (newPopups.Length == 0) return;
        if (clearStack) ClearPopupStack();
        CoverCurrent(by: newPopups[0]);
        // Show the popups in the given order, even those that were already in the queue.
        foreach (var popup in newPopups)
        {
            _queue.Remove(popup);
            _queue.Add(popup);
        }
        TryShowNextPendingPopup();
    }

    public void ClearPopupStack()
    {
        Log.Info($"ClearPopupStack called. Current popup: {CurrentPopup}, Pending: {_queue.Count}, History: {_covered.Count}");
        _queue.Clear();
        _covered.Clear();
    }

    /// <summary>
    /// Closes the current popup. The popup that it covered returns or, if there is none, the next one in the queue appears. This happens in the next frame,
    /// because the caller may first go to another menu, which clears the queue.
    /// </summary>
    public void GoBack()
    {
        Log.Info($"GoBack called. Current popup: {CurrentPopup}, History stack count: {_covered.Count}");
        if (IsTransitioning)
        {
            _pendingGoBack = true;
            return;
        }

        // Remove all other requests for this popup, or it would appear again immediately.
        var closed = CurrentPopup;
        _queue.Remove(closed);
        while (_covered.TryPeek(out var previous) && previous == closed) _covered.Pop();
        _target = PopupMenu.None;
        _isClosing = true;
    }

    /// <summary>Closes a popup that is visible or about to appear. If it is covered by others, it won't return.</summary>
    public void Close(PopupMenu popup)
    {
        if (popup != _target)
        {
            _queue.Remove(popup);
            // A stack lists its newest element first, but is created from the oldest one on.
            _covered = new(_covered.Where(covered => covered != popup).Reverse());
            return;
        }

        // If the popup is still waiting for another one to disappear, the next one appears in its place.
        var next = _covered.TryPeek(out var nextCovered) ? nextCovered : PopupMenu.None;
        if (_popups!.TryReplaceWaiting(next))
        {
            _covered.TryPop(out _);
            SetTarget(next);
        }
        else GoBack();
    }

    /// <summary>Closes all popups, including one that is about to appear.</summary>
    public void CloseAll()
    {
        ClearPopupStack();
        if (_target != PopupMenu.None) GoBack();
    }

    /// <summary>
    /// Called every frame. A popup that was closed in the last frame starts to disappear, and the animations advance. When they have ended, the controller
    /// reports what is now visible and carries out the next request: to go back, or to show the next popup in the queue.
    /// </summary>
    public void UpdatePopupController()
    {
        if (_isClosing) ReplaceClosingPopup();
        var wasTransitioning = IsTransitioning;
        _popups?.UpdateViewController();
        _backcasts?.UpdateViewController();
        if (IsTransitioning) return;
        if (wasTransitioning)
        {
            if (CurrentPopup == PopupMenu.None) OnClosePopup?.Invoke();
            else OnPopupShown?.Invoke(CurrentPopup);
        }

        if (_pendingGoBack)
        {
            _pendingGoBack = false;
            GoBack();
        }
        else if (CurrentPopup == PopupMenu.None && _queue.Count > 0) TryShowNextPendingPopup();
    }

    /// <summary>Replaces the popup that is closing with the one that it covered, the next one in the queue, or nothing.</summary>
    private void ReplaceClosingPopup()
    {
        _isClosing = false;
        if (_covered.TryPop(out var coveredPopup))
        {
            // If it has also been requested again, showing it once is enough.
            _queue.Remove(coveredPopup);
            Show(coveredPopup, isReturning: true);
            return;
        }

        // If the closing popup itself comes next, it must disappear first, because its content may have changed.
        var canShowNext = _queue.Count > 0 && _queue[0] != CurrentPopup;
        if (canShowNext) TryShowNextPendingPopup();
        else if (CurrentPopup != PopupMenu.None) Show(PopupMenu.None);
    }

    private bool CanShow(PopupMenu popup)
    {
        if (popup == PopupMenu.None)
        {
            Log.Info("Cannot show None popup");
            return false;
        }
        if (!HasView(popup))
        {
            Log.Error($"[PopupViewController] No View! ({popup})");
            return false;
        }
        return true;
    }

    /// <summary>Remembers the current popup, so that it returns when the other one closes.</summary>
    private void CoverCurrent(PopupMenu by)
    {
        var current = CurrentPopup;
        if (current == PopupMenu.None || current == by) return;
        var isAlreadyCovered = _covered.TryPeek(out var top) && top == current;
        if (!isAlreadyCovered) _covered.Push(current);
    }

    /// <summary>Shows the next popup in the queue, unless a popup is still appearing or disappearing.</summary>
    private void TryShowNextPendingPopup()
    {
        while (!IsTransitioning && _queue.Count > 0)
        {
            var next = _queue[0];
            _queue.RemoveAt(0);
            if (next != CurrentPopup) Show(next);
        }
    }

    /// <param name="isReturning">Whether the popup was covered by another one that is closing. This plays the closing sound.</param>
    private void Show(PopupMenu popup, bool isReturning = false)
    {
        var isGoingBack = isReturning || popup == PopupMenu.None;
        var sound = isGoingBack ? _closeSound : _openSound;
        sound.Play();
        _popups!.Show(popup, _bounce.OnClip, _bounce.OffClip, immediate: false);
        SetTarget(popup);
        Log.Info($"Showing popup: {popup}, {_queue.Count} pending");
    }

    /// <summary>Remembers which popup is visible or about to appear, and dims the screen behind it.</summary>
    private void SetTarget(PopupMenu popup)
    {
        _target = popup;
        // Don't dim the match behind the KeepPlaying popup, because players need to see it to decide.
        var backcast = popup is PopupMenu.None or PopupMenu.KeepPlaying ? PopupBackcast.None : PopupBackcast.Show;
        _backcasts!.Show(backcast, _fade.OnClip, _fade.OffClip, immediate: false);
    }
}
