/*
 * Switches the left side menu through the view controller that Setup hands over, then tells
 * subscribers and the crash reporter. Before Setup, requests are ignored and the current view
 * reads as None.
 */
using Varnolo.Tracking;

namespace Varnolo.Ui.Navigation;

public interface ILeftSideMenuController
{
    event Action<LeftSideMenu> LeftSideMenuChangeAction;

    bool IsTransitioning { get; }
    LeftSideMenu CurrentView { get; }

    void Setup(ViewController<LeftSideMenu> menus, TransitionData transitionData);
    void GotoMenu(LeftSideMenu menu, ViewTransition transition, bool overlap);
    void UpdateController();
}

internal sealed class LeftSideMenuController(ICrashReporter crashReporter) : ILeftSideMenuController
{
    private TransitionData _transitionData = ViewTransitions.Default;
    private ViewController<LeftSideMenu>? _menus;

    /// <summary>
    /// The empty handler keeps the event from being null, so it can be raised without a check.
    /// </summary>
    public event Action<LeftSideMenu> LeftSideMenuChangeAction = static _ => { };

    public bool IsTransitioning => _menus?.IsTransitioning == true;

    public LeftSideMenu CurrentView => _menus?.CurrentView ?? LeftSideMenu.None;

    public void Setup(ViewController<LeftSideMenu> menus, TransitionData transitionData)
    {
        _menus = menus;
        _transitionData = transitionData;
        // Handlers that subscribed before Setup learn the starting view here.
        LeftSideMenuChangeAction(menus.CurrentView);
    }

    public void GotoMenu(LeftSideMenu menu, ViewTransition transition, bool overlap)
    {
        var (_, onClip, offClip) = _transitionData.GetTransition(transition);
        // False from Show and null before Setup both end here, so neither event nor crash key
        // reports a menu that wasn't shown.
        if (_menus?.Show(menu, onClip, offClip, overlap) != true) return;
        LeftSideMenuChangeAction(menu);
        crashReporter.SetCustomKey("LeftSideMenu", menu.ToString());
    }

    public void UpdateController() => _menus?.UpdateViewController();
}
