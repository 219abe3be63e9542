/*
 * Passes requests for left-side menus to a controller that may register after the first request.
 * Until then only the latest request is kept, and registration replays it. Later requests go
 * straight to the controller, whose change event updates the remembered menu, notifies subscribers
 * and is logged.
 */
using Varnolo.Tracking;

namespace Varnolo.Ui.Navigation;

/// <summary>The menus that open on the left side of the screen.</summary>
public sealed partial class UIService
{
    private readonly record struct SideTarget(LeftSideMenu Menu, ViewTransition Transition, bool Overlap);

    private ILeftSideMenuController? _leftSide;

    /// <summary>The menu to open when the controller exists.</summary>
    private SideTarget? _sideTarget;
    private LeftSideMenu _previousSideMenu;

    public event Action<LeftSideMenu>? OnLeftSideMenuChanged;

    public LeftSideMenu CurrentLeftSideMenu => _leftSide?.CurrentView ?? LeftSideMenu.None;
    public bool IsLeftSideMenuTransitioning => _leftSide?.IsTransitioning == true;

    /// <summary>Whether menus on the left side can change now, and not only after the current transition.</summary>
    public bool CanChangeLeftSideMenu => _leftSide is { IsTransitioning: false };

    public void GoToLeftSideMenu(LeftSideMenu menu, ViewTransition transition, bool overlap)
    {
        Log.Info($"[UIService] GoToLeftSideMenu requested: {menu}, transition: {transition}");
        if (_leftSide == null) _sideTarget = new(menu, transition, overlap);
        else _leftSide.GotoMenu(menu, transition, overlap);
    }

    /// <summary>
    /// Takes the same path as opening, so before registration it overwrites a waiting request:
    /// OpponentBoosts followed by a close leaves None to be replayed.
    /// </summary>
    public void CloseLeftSideMenu() => GoToLeftSideMenu(LeftSideMenu.None, ViewTransition.Fade, overlap: true);

    public void RegisterLeftSideMenuController(ILeftSideMenuController? controller)
    {
        // The first controller stays for good; null or a second one is ignored, so the handler is
        // attached only once.
        if (controller == null || _leftSide != null) return;
        _leftSide = controller;
        if (_sideTarget is { } target) controller.GotoMenu(target.Menu, target.Transition, target.Overlap);
        _sideTarget = null;
        controller.LeftSideMenuChangeAction += HandleLeftSideMenuChanged;
    }

    private void HandleLeftSideMenuChanged(LeftSideMenu menu)
    {
        Log.Info($"[UIService] Left side menu changed to: {menu}");
        // The old value is needed for the log, but the field is updated before subscribers run, so
        // a change they trigger starts from the right menu. The first change to OpponentBoosts
        // logs None as the previous menu.
        var previous = _previousSideMenu;
        _previousSideMenu = menu;
        OnLeftSideMenuChanged?.Invoke(menu);
        TrackingManager.LogMenuChangeEvent(previous.ToString(), menu.ToString());
    }
}
