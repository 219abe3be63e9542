using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Ui.Navigation;

/// <summary>Provides the player's progress to the screens.</summary>
public interface INextLevelProvider : IService
{
    /// <summary>The first level that the player hasn't won yet.</summary>
    int NextLevel { get; }
}

/// <summary>Called before the menu changes. It can modify the change, and returns whether to allow it.</summary>
public delegate bool MenuTransitionMutator(GameMenu menu, ref MenuBackground background, ref ViewTransition transition, GameMenu currentMenu);

/// <summary>Adds the popups to show when the player enters a menu, and returns whether any may be shown.</summary>
public delegate bool PopupQueueMutator(GameMenu menu, List<PopupMenu> popups);

public delegate void MenuChangedMutator(GameMenu menu);

/// <summary>
/// Changes the game's screens. Each region of the screen has a controller that registers itself once its views exist. Requests made before that, or during a
/// transition, are carried out later.
/// </summary>
public sealed partial class UIService() : BaseService(autoInitialize: true)
{
    /// <summary>The panel names that are tracked when the player opens these menus.</summary>
    private static readonly Dictionary<GameMenu, string> Panels = new()
    {
        [GameMenu.Saga] = "home",
        [GameMenu.Store] = "main_shop",
        [GameMenu.Collection] = "looks",
        [GameMenu.Customization] = "looks",
        [GameMenu.Inventory] = "inventory",
        [GameMenu.Pvp] = "pvp_screen",
        [GameMenu.Leaderboard] = "leaderboard",
        [GameMenu.LeagueRoad] = "trophy_road",
    };

    private readonly record struct MenuTarget(GameMenu Menu, MenuBackground Background, ViewTransition Transition, bool Overlap);

    private readonly record struct SideTarget(LeftSideMenu Menu, ViewTransition Transition, bool Overlap);

    private readonly List<MenuTransitionMutator> _menuTransitionMutators = [];
    private readonly List<PopupQueueMutator> _popupQueueMutators = [];
    private readonly List<MenuChangedMutator> _menuChangedMutators = [];

    private IMenuController? _menus;
    private IPopupViewController? _popups;
    private IHUDController? _hud;
    private ILeftSideMenuController? _leftSide;

    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }

    // Requests that wait for their controller or for the end of a transition.
    private MenuTarget? _menuTarget;
    private SideTarget? _sideTarget;
    private (PopupMenu Popup, bool ClearStack)? _popupTarget;
    private (BottomBarState? Bottom, TopBarState? Top, AccessPointViewState? AccessPoints) _hudTarget;

    private GameMenu _previousMenu;
    private LeftSideMenu _previousSideMenu;

    public event Action<GameMenu>? OnMenuChanged;

    /// <summary>Raised when the current menu is requested again.</summary>
    public event Action<GameMenu>? OnCurrentMenuRequested;
    public event Action<PopupMenu>? OnPopupShown;
    public event Action? OnPopupClosed;
    public event Action<LeftSideMenu>? OnLeftSideMenuChanged;

    public GameMenu CurrentMenu => _menus?.CurrentView ?? GameMenu.None;
    public PopupMenu CurrentPopup => _popups?.CurrentPopup ?? PopupMenu.None;
    public LeftSideMenu CurrentLeftSideMenu => _leftSide?.CurrentView ?? LeftSideMenu.None;
    public bool IsMenuTransitioning => _menus?.IsTransitioning == true;
    public bool IsLeftSideMenuTransitioning => _leftSide?.IsTransitioning == true;

    /// <summary>Always false, because popups are queued and callers needn't wait.</summary>
    public bool IsPopupTransitioning => false;

    /// <summary>Whether the player has unlocked the map. Until then, the next level starts automatically.</summary>
    public bool IsSagaMapUnlocked => NextLevelProvider.NextLevel >= Features.GetFeatureNumber("sagaMapUnlock");

    protected override async Task OnInitialize()
    {
        Log.Info("[UIService] Initializing UI Service");
        await TrackingManager.Initialize();
        await Hooks.Initialize();
        await Features.Initialize(force: false);
        await NextLevelProvider.Initialize();
        Hooks.OnUpdate += Update;
        Own(new Subscription(() => Hooks.OnUpdate -= Update));
    }

    /// <summary>Whether a menu has a view. If not, hide the buttons that open it.</summary>
    public bool HasView(GameMenu menu) => _menus?.HasView(menu) == true;

    /// <summary>Whether a popup has a view. If not, hide the buttons that open it.</summary>
    public bool HasView(PopupMenu popup) => _popups?.HasView(popup) == true;

    /// <summary>Whether a menu can open now, and not only after the current transition.</summary>
    /// <param name="menu">Has no effect, because a transition blocks all menus.</param>
    public bool CanGoToMenu(GameMenu menu) => _menus is { IsTransitioning: false };

    public void GoToMenu(
        GameMenu menu, MenuBackground background = MenuBackground.None, ViewTransition transition = ViewTransition.SlideLeft, bool overlap = true)
    {
        Log.Info($"[UIService] GotoMenu requested: {menu}, bg: {background}, transition: {transition}");
        var target = new MenuTarget(menu, background, transition, overlap);
        // Even if the menu is already open, continue, because this also shows the popups that are due there.
        if (menu == CurrentMenu) OnCurrentMenuRequested?.Invoke(menu);
        if (_menus is { IsTransitioning: true })
        {
            // Wait for the end of the transition. If it already leads to this menu, forget any other request.
            _menuTarget = menu == _menus.CurrentView ? null : target;
            return;
        }
        ChangeMenu(target);
    }

    /// <summary>Whether a menu on the left side can open now, and not only after the current transition.</summary>
    /// <param name="menu">Has no effect, because a transition blocks all menus.</param>
    public bool CanGoToLeftSideMenu(LeftSideMenu menu) => _leftSide is { IsTransitioning: false };

    public void GoToLeftSideMenu(LeftSideMenu menu, ViewTransition transition, bool overlap)
    {
        Log.Info($"[UIService] GoToLeftSideMenu requested: {menu}, transition: {transition}");
        if (_leftSide == null) _sideTarget = new(menu, transition, overlap);
        else _leftSide.GotoMenu(menu, transition, overlap);
    }

    public void CloseLeftSideMenu() => GoToLeftSideMenu(LeftSideMenu.None, ViewTransition.Fade, overlap: true);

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
        var popups = new List<PopupMenu>();
        var isAllowed = true;
        foreach (var mutator in _popupQueueMutators.ToArray())
        {
            // Call the others even if one has refused.
            if (!mutator(menu, popups)) isAllowed = false;
        }
        if (isAllowed && popups.Count > 0)
        {
            ShowPopups(popups, clearStack: true);
            return;
        }
        Log.Info("[UIService] No popups to show or canceled by mutator");
        _popups?.ClearPopupStack();
    }

    /// <summary>Shows the navigation bar and the wallet bar, which surround the map and most other menus.</summary>
    public void ShowMenuBars()
    {
        SetBottomBar(BottomBarState.Navigation);
        SetTopPanel(TopBarState.WalletBar);
    }

    public void SetBottomBar(BottomBarState state)
    {
        Log.Info($"[UIService] SetNavigationBar requested: {state}");
        _hudTarget.Bottom = state;
        _hud?.SetHUD(state);
    }

    public void SetTopPanel(TopBarState state)
    {
        Log.Info($"[UIService] SetTopPanel requested: {state}");
        _hudTarget.Top = state;
        _hud?.SetTopPanel(state);
    }

    public void SetAccessPoints(AccessPointViewState state)
    {
        Log.Info($"[UIService] SetAccessPoints requested: {state}");
        _hudTarget.AccessPoints = state;
        _hud?.SetAccessPoints(state);
    }

    public void RegisterMenuTransitionMutator(MenuTransitionMutator mutator) => AddOnce(_menuTransitionMutators, mutator);
    public void UnregisterMenuTransitionMutator(MenuTransitionMutator mutator) => _menuTransitionMutators.Remove(mutator);
    public void RegisterPopupQueueMutator(PopupQueueMutator mutator) => AddOnce(_popupQueueMutators, mutator);
    public void UnregisterPopupQueueMutator(PopupQueueMutator mutator) => _popupQueueMutators.Remove(mutator);
    public void RegisterMenuChangedMutator(MenuChangedMutator mutator) => AddOnce(_menuChangedMutators, mutator);
    public void UnregisterMenuChangedMutator(MenuChangedMutator mutator) => _menuChangedMutators.Remove(mutator);

    /// <summary>Registers the menu controller. Only the first one is used. A menu that was requested earlier opens now, without raising events.</summary>
    public void RegisterMenuController(IMenuController? controller)
    {
        if (controller == null || _menus != null) return;
        _menus = controller;
        if (_menuTarget is { } target) Apply(target);
        _menuTarget = null;
        _previousMenu = CurrentMenu;
        controller.GameMenuChangeAction += HandleMenuChanged;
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

    public void RegisterHUDController(IHUDController? controller)
    {
        if (controller == null || _hud != null) return;
        _hud = controller;
        if (_hudTarget.Bottom is { } bottom) controller.SetHUD(bottom);
        if (_hudTarget.Top is { } top) controller.SetTopPanel(top);
        if (_hudTarget.AccessPoints is { } accessPoints) controller.SetAccessPoints(accessPoints);
    }

    public void RegisterLeftSideMenuController(ILeftSideMenuController? controller)
    {
        if (controller == null || _leftSide != null) return;
        _leftSide = controller;
        if (_sideTarget is { } target) controller.GotoMenu(target.Menu, target.Transition, target.Overlap);
        _sideTarget = null;
        controller.LeftSideMenuChangeAction += HandleLeftSideMenuChanged;
    }

    public void UpdateControllers() => Update(0);

    private static void AddOnce<T>(List<T> mutators, T mutator)
    {
        if (!mutators.Contains(mutator)) mutators.Add(mutator);
    }

    private void Update(float seconds)
    {
        _hud?.UpdateController();
        _popups?.UpdatePopupController();
        _menus?.UpdateController();
        _leftSide?.UpdateController();

        if (_menuTarget is not { } target || !CanGoToMenu(target.Menu)) return;
        _menuTarget = null;
        ChangeMenu(target);
    }

    private void ChangeMenu(MenuTarget target)
    {
        var background = target.Background;
        var transition = target.Transition;
        var isAllowed = true;
        foreach (var mutator in _menuTransitionMutators.ToArray())
        {
            // Call the others even if one has refused.
            if (!mutator(target.Menu, ref background, ref transition, CurrentMenu)) isAllowed = false;
        }
        if (!isAllowed)
        {
            Log.Info("[UIService] GotoMenu canceled by mutator");
            return;
        }
        target = target with { Background = background, Transition = transition };
        if (_menus == null) _menuTarget = target;
        else Apply(target);
    }

    private void Apply(MenuTarget target) => _menus!.GotoMenu(target.Menu, target.Background, target.Transition, target.Overlap);

    private void HandleMenuChanged(GameMenu menu)
    {
        Log.Info($"[UIService] Menu changed to: {menu}");
        var previous = _previousMenu;
        _previousMenu = menu;
        OnMenuChanged?.Invoke(menu);
        UpdatePopupQueueForMenu(menu);
        foreach (var mutator in _menuChangedMutators.ToArray()) mutator(menu);
        if (Panels.TryGetValue(menu, out var panel)) TrackingManager.LogPanelOpen(panel, previous.ToString());
        TrackingManager.LogMenuChangeEvent(previous.ToString(), menu.ToString());
    }

    private void HandleLeftSideMenuChanged(LeftSideMenu menu)
    {
        Log.Info($"[UIService] Left side menu changed to: {menu}");
        var previous = _previousSideMenu;
        _previousSideMenu = menu;
        OnLeftSideMenuChanged?.Invoke(menu);
        TrackingManager.LogMenuChangeEvent(previous.ToString(), menu.ToString());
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
