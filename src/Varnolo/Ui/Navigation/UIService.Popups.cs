using Varnolo.Tracking;

namespace Varnolo.Ui.Navigation;

/// <summary>The popups.</summary>
public sealed partial class UIService
{
    private IPopupViewController? _popups;

    /// <summary>The popup to show when the controller exists.</summary>
    private (PopupMenu Popup, bool ClearStack)? _popupTarget;

    public event Action<PopupMenu>? OnPopupShown;
    public event Action? OnPopupClosed;

    public PopupMenu CurrentPopup => _popups?.CurrentPopup ?? PopupMenu.None;

    /// <inheritdoc cref="IPopupViewController.PopupOrder"/>
    public IReadOnlyList<PopupMenu> PopupOrder => _popups?.PopupOrder ?? [];

    /// <summary>Whether a popup has a view. If not, hide the buttons that open it.</summary>
    public bool HasView(PopupMenu popup) => _popups?.HasView(popup) == true;

    public void ShowPopup(PopupMenu popup, bool clearStack = false, bool replaceCurrentPopup = false)
    {
        Log.Info($"[UIService] ShowPopup requested: {popup}, clearStack: {clearStack}, replaceCurrentPopup: {replaceCurrentPopup}");
        // Before the popups exist, there is no current one to replace.
        if (_popups == null) _popupTarget = (popup, clearStack);
        else _popups.ShowPopup(popup, clearStack, replaceCurrentPopup);
    }

    public void ShowPopups(IReadOnlyList<PopupMenu>? popups, bool clearStack)
    {
        if (popups is not { Count: > 0 }) return;
        Log.Info($"[UIService] ShowPopups requested: {popups.Count} popups, clearStack: {clearStack}");
        if (_popups == null)
        {
            Log.Warning("[UIService] Cannot show popups - popup view controller not registered");
            // Only the first popup is shown later.
            _popupTarget = (popups[0], clearStack);
            return;
        }
        _popups.ShowPopups(popups, clearStack);
    }

    /// <summary>Closes the current popup. The one that it covers returns.</summary>
    public void GoBackPopup()
    {
        Log.Info("[UIService] GoBackPopup requested");
        if (_popups == null) Log.Warning("[UIService] Cannot go back - popup view controller not registered");
        else _popups.GoBack();
    }

    /// <summary>Closes a particular popup, even if another one covers it.</summary>
    public void ClosePopup(PopupMenu popup)
    {
        Log.Info($"[UIService] ClosePopup requested: {popup}");
        _popups?.Close(popup);
    }

    /// <summary>Closes the current popup and discards all others.</summary>
    public void CloseAllPopups() => _popups?.CloseAll();

    /// <summary>Discards the popups that are covered or queued. The current one stays open.</summary>
    public void ClearPopups()
    {
        Log.Info("[UIService] ClearPopups requested");
        if (_popups == null) Log.Warning("[UIService] Cannot clear popups - popup view controller not registered");
        else _popups.ClearPopupStack();
    }

    /// <summary>Shows the popups that are due in a menu and discards those of the previous menu.</summary>
    public void UpdatePopupQueueForMenu(GameMenu menu)
    {
        Log.Info($"[UIService] UpdatePopupQueueForMenu requested for: {menu}");
        var popups = FindPopupsFor(menu);
        if (popups.Count > 0)
        {
            ShowPopups(popups, clearStack: true);
            return;
        }
        Log.Info("[UIService] No popups to show or canceled by mutator");
        _popups?.ClearPopupStack();
    }

    public void RegisterPopupViewController(IPopupViewController? controller)
    {
        if (controller == null || _popups != null) return;
        _popups = controller;
        if (_popupTarget is { } target) controller.ShowPopup(target.Popup, target.ClearStack, replaceCurrentPopup: false);
        _popupTarget = null;
        controller.OnPopupShown += HandlePopupShown;
        controller.OnClosePopup += HandlePopupClosed;
    }

    private void HandlePopupShown(PopupMenu popup)
    {
        Log.Info($"[UIService] Popup shown: {popup}");
        OnPopupShown?.Invoke(popup);
        TrackingManager.LogPopupOpen(popup.ToString(), CurrentMenu.ToString());
        CrashReporter.SetCustomKey("Popup", popup.ToString());
    }

    private void HandlePopupClosed()
    {
        Log.Info("[UIService] Popup closed");
        OnPopupClosed?.Invoke();
    }
}
