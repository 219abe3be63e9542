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

/// <summary>
/// Changes the game's screens. Each region of the screen has a controller that registers itself once its views exist. Requests made before that, or during a
/// transition, are carried out later. This file contains the menus.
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

    private IMenuController? _menus;

    /// <summary>The menu to open when the controller exists.</summary>
    private MenuTarget? _firstMenu;

    /// <summary>The menu to open after the current transition.</summary>
    private MenuTarget? _nextMenu;
    private GameMenu _previousMenu;

    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }

    public event Action<GameMenu>? OnMenuChanged;

    /// <summary>Raised when the current menu is requested again.</summary>
    public event Action<GameMenu>? OnCurrentMenuRequested;

    public GameMenu CurrentMenu => _menus?.CurrentView ?? GameMenu.None;
    public bool IsMenuTransitioning => _menus?.IsTransitioning == true;

    /// <summary>Whether menus can change now, and not only after the current transition.</summary>
    public bool CanChangeMenu => _menus is { IsTransitioning: false };

    /// <summary>Whether the player has unlocked the map. Until then, the next level starts automatically.</summary>
    public bool IsSagaMapUnlocked => NextLevelProvider.NextLevel >= Features.GetFeatureNumber("sagaMapUnlock");

    protected override async Task OnInitialize()
    {
        Log.Info("[UIService] Initializing UI Service");
        await TrackingManager.Initialize();
        await Hooks.Initialize();
        await Features.Initialize(force: false);
        await NextLevelProvider.Initialize();
        Hooks.OnUpdate += OnUpdate;
        Own(new Subscription(() => Hooks.OnUpdate -= OnUpdate));
    }

    /// <summary>Whether a menu has a view. If not, hide the buttons that open it.</summary>
    public bool HasView(GameMenu menu) => _menus?.HasView(menu) == true;

    /// <summary>
    /// Opens a menu. If it is already open, this shows the popups that are due there. During a transition, requests have to wait, and only the last one counts.
    /// </summary>
    public void GoToMenu(
        GameMenu menu, MenuBackground background = MenuBackground.None, ViewTransition transition = ViewTransition.SlideLeft, bool overlap = true)
    {
        Log.Info($"[UIService] GotoMenu requested: {menu}, bg: {background}, transition: {transition}");
        var target = new MenuTarget(menu, background, transition, overlap);
        if (menu == CurrentMenu) OnCurrentMenuRequested?.Invoke(menu);
        if (!IsMenuTransitioning)
        {
            ChangeMenu(target);
            return;
        }
        // If the transition already leads to the menu, that's enough.
        var isAlreadyOpening = menu == CurrentMenu;
        _nextMenu = isAlreadyOpening ? null : target;
    }

    /// <summary>Registers the menu controller. Only the first one is used. A menu that was requested earlier opens now, without raising events.</summary>
    public void RegisterMenuController(IMenuController? controller)
    {
        if (controller == null || _menus != null) return;
        _menus = controller;
        if (_firstMenu is { } target) Open(target);
        _firstMenu = null;
        _previousMenu = CurrentMenu;
        controller.GameMenuChangeAction += HandleMenuChanged;
    }

    /// <summary>Advances all regions, and opens a menu that was requested during a transition. Called every frame.</summary>
    public void UpdateControllers()
    {
        _hud?.UpdateController();
        _popups?.UpdatePopupController();
        _menus?.UpdateController();
        _leftSide?.UpdateController();

        if (_nextMenu is not { } target || !CanChangeMenu) return;
        _nextMenu = null;
        ChangeMenu(target);
    }

    private void OnUpdate(float seconds) => UpdateControllers();

    private void ChangeMenu(MenuTarget request)
    {
        if (Mutate(request) is not { } target)
        {
            Log.Info("[UIService] GotoMenu canceled by mutator");
            return;
        }
        if (_menus == null) _firstMenu = target;
        else Open(target);
    }

    private void Open(MenuTarget target) => _menus!.GotoMenu(target.Menu, target.Background, target.Transition, target.Overlap);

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
}
