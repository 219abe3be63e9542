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

public delegate void MenuChangedMutator(GameMenu menu);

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

    private readonly List<MenuTransitionMutator> _menuTransitionMutators = [];
    private readonly List<MenuChangedMutator> _menuChangedMutators = [];
    private IMenuController? _menus;

    /// <summary>The menu to open when the controller exists and no transition is in progress.</summary>
    private MenuTarget? _menuTarget;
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

    private bool CanChangeMenu => _menus is { IsTransitioning: false };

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

    /// <summary>Whether menus can change now, and not only after the current transition.</summary>
    /// <param name="menu">Makes no difference, because a transition blocks all menus.</param>
    public bool CanGoToMenu(GameMenu menu) => CanChangeMenu;

    public void GoToMenu(
        GameMenu menu, MenuBackground background = MenuBackground.None, ViewTransition transition = ViewTransition.SlideLeft, bool overlap = true)
    {
        Log.Info($"[UIService] GotoMenu requested: {menu}, bg: {background}, transition: {transition}");
        var target = new MenuTarget(menu, background, transition, overlap);
        if (menu == CurrentMenu) OnCurrentMenuRequested?.Invoke(menu);
        // Even if the menu is already open, go there again, because this shows the popups that are due.
        if (IsMenuTransitioning) GoAfterTransition(target);
        else ChangeMenu(target);
    }

    /// <summary>Registers the menu controller. Only the first one is used. A menu that was requested earlier opens now, without raising events.</summary>
    public void RegisterMenuController(IMenuController? controller)
    {
        if (controller == null || _menus != null) return;
        _menus = controller;
        if (_menuTarget is { } target) Open(target);
        _menuTarget = null;
        _previousMenu = CurrentMenu;
        controller.GameMenuChangeAction += HandleMenuChanged;
    }

    public void RegisterMenuTransitionMutator(MenuTransitionMutator mutator) => AddOnce(_menuTransitionMutators, mutator);
    public void UnregisterMenuTransitionMutator(MenuTransitionMutator mutator) => _menuTransitionMutators.Remove(mutator);
    public void RegisterMenuChangedMutator(MenuChangedMutator mutator) => AddOnce(_menuChangedMutators, mutator);
    public void UnregisterMenuChangedMutator(MenuChangedMutator mutator) => _menuChangedMutators.Remove(mutator);

    /// <summary>Advances all regions, and opens a menu that was requested during a transition. Called every frame.</summary>
    public void UpdateControllers()
    {
        _hud?.UpdateController();
        _popups?.UpdatePopupController();
        _menus?.UpdateController();
        _leftSide?.UpdateController();

        if (_menuTarget is not { } target || !CanChangeMenu) return;
        _menuTarget = null;
        ChangeMenu(target);
    }

    private void OnUpdate(float seconds) => UpdateControllers();

    private static void AddOnce<T>(List<T> mutators, T mutator)
    {
        if (!mutators.Contains(mutator)) mutators.Add(mutator);
    }

    /// <summary>Remembers a menu for the end of the current transition, instead of any other. If the transition already leads there, that's enough.</summary>
    private void GoAfterTransition(MenuTarget target)
    {
        var isAlreadyOpening = target.Menu == CurrentMenu;
        _menuTarget = isAlreadyOpening ? null : target;
    }

    private void ChangeMenu(MenuTarget target)
    {
        if (!TryMutate(ref target))
        {
            Log.Info("[UIService] GotoMenu canceled by mutator");
            return;
        }
        if (_menus == null) _menuTarget = target;
        else Open(target);
    }

    /// <summary>Lets the mutators change the background and the transition. Returns false if any of them refuses the menu.</summary>
    private bool TryMutate(ref MenuTarget target)
    {
        var background = target.Background;
        var transition = target.Transition;
        var isAllowed = true;
        foreach (var mutator in _menuTransitionMutators.ToArray())
        {
            // Call the others even if one has refused.
            if (!mutator(target.Menu, ref background, ref transition, CurrentMenu)) isAllowed = false;
        }
        target = target with { Background = background, Transition = transition };
        return isAllowed;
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
