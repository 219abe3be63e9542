/*
 * Switches the menu and its background as a pair, using the same two clips for both. Setup must
 * supply the view controllers first; until then CurrentView is None and GotoMenu shows nothing.
 * GotoMenu starts a switch, and UpdateController then advances both animations.
 * GameMenuChangeAction is raised as soon as a switch has started, not when its animation ends.
 */
using Varnolo.Tracking;

namespace Varnolo.Ui.Navigation;

public interface IMenuController
{
    event Action<GameMenu> GameMenuChangeAction;

    bool IsTransitioning { get; }
    GameMenu CurrentView { get; }

    void Setup(ViewController<GameMenu> menus, ViewController<MenuBackground> backgrounds, TransitionData transitionData);
    void GotoMenu(GameMenu menu, MenuBackground background, ViewTransition transition, bool overlap);
    void UpdateController();
    bool HasView(GameMenu menu);
}

/// <summary>Switches the menu together with the background behind it.</summary>
internal sealed class MenuController(ICrashReporter crashReporter) : IMenuController
{
    private TransitionData _transitionData = ViewTransitions.Default;
    private ViewController<GameMenu>? _menus;
    private ViewController<MenuBackground>? _backgrounds;

    /// <summary>
    /// The empty handler keeps the event from being null, so it can be raised without a check.
    /// </summary>
    public event Action<GameMenu> GameMenuChangeAction = static _ => { };

    public bool IsTransitioning => _menus?.IsTransitioning == true;

    public GameMenu CurrentView => _menus?.CurrentView ?? GameMenu.None;

    public void Setup(ViewController<GameMenu> menus, ViewController<MenuBackground> backgrounds, TransitionData transitionData)
    {
        _menus = menus;
        _backgrounds = backgrounds;
        _transitionData = transitionData;
        GameMenuChangeAction(menus.CurrentView);
    }

    /// <summary>Shows a menu. Does nothing if the menu has no view. Menus further left in the navigation bar slide in from the left.</summary>
    public void GotoMenu(GameMenu menu, MenuBackground background, ViewTransition transition, bool overlap)
    {
        // Must be read before Show changes the current view. From Saga (place 2) to Store (place
        // 0) a SlideLeft becomes a SlideRight. None has index -1, so entering or leaving it never
        // counts as going back.
        var isGoingBack = PlaceOrder.LeadsBack(CurrentView, menu);
        if (isGoingBack && transition == ViewTransition.SlideLeft) transition = ViewTransition.SlideRight;
        // Throws if the transition data has no entry for this key, before any view has changed.
        var (_, onClip, offClip) = _transitionData.GetTransition(transition.ForReadingDirection());
        // Without a successful switch, the background, listeners and crash key keep the old state.
        if (_menus?.Show(menu, onClip, offClip, overlap) != true) return;
        // Draw the new menu in front of the old one.
        (_menus.CurrentState as View)?.Node.SiblingIndex = int.MaxValue;
        _backgrounds?.Show(background, onClip, offClip, overlap);
        GameMenuChangeAction(menu);
        crashReporter.SetCustomKey("Menu", menu.ToString());
    }

    public bool HasView(GameMenu menu) => _menus?.Has(menu) == true;

    public void UpdateController()
    {
        _menus?.UpdateViewController();
        _backgrounds?.UpdateViewController();
    }
}
