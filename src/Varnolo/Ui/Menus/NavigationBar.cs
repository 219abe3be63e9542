using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus;

/// <summary>
/// The bar below the menus: all signs plain lilac, the place where the player is raised and white. Places whose menu
/// nobody has built are left out.
/// </summary>
public sealed class NavigationBar : View, IView<BottomBarState>
{
    private const float PlaceWidth = 216;

    private readonly List<(INavigationButton Button, Stagenode Node)> _places;
    private UIService _uiService = null!;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;

    public NavigationBar()
    {
        _places =
        [
            Place("SHOP", Signs.Shop, new NavigationButton { ViewMenu = GameMenu.Store, AssociatedViews = [GameMenu.Store] }),
            Place("STYLE", Signs.Style, new NavigationButton { ViewMenu = GameMenu.Customization, AssociatedViews = [GameMenu.Customization, GameMenu.Inventory, GameMenu.InventoryLocked] }),
            Place("STYLE", Signs.Style, new NavigationButton { ViewMenu = GameMenu.Collection, AssociatedViews = [GameMenu.Collection, GameMenu.Inventory, GameMenu.InventoryLocked] }),
            Place("MAP", Signs.Map, new NavigationButton { ViewMenu = GameMenu.Saga, AssociatedViews = [GameMenu.Saga] }),
            Place("DUEL", Signs.Duel, new HybridNavigationButton
            {
                ViewMenu = GameMenu.Pvp, LockedViewPopup = PopupMenu.PvPLockedPopup,
                AssociatedGameViews = [GameMenu.Pvp, GameMenu.PvPLocked, GameMenu.PvPMatchMaking, GameMenu.PvPMatchFound], AssociatedPopupViews = [PopupMenu.PvPLockedPopup],
            }),
            Place("FRIENDS", Signs.Friends, new HybridNavigationButton
            {
                ViewMenu = GameMenu.PwFHome, LockedViewPopup = PopupMenu.PwFLockedPopup,
                AssociatedGameViews = [GameMenu.PwFHome, GameMenu.PwFLocked, GameMenu.PwFJoinMatchmaking, GameMenu.PwFRoomGenMatchmaking], AssociatedPopupViews = [PopupMenu.PwFLockedPopup],
            }),
        ];
        Content = new Stagenode("Bar", Grid.Box(0, Grid.Bar, 1080, 1920 - Grid.Bar))
        {
            // Wider and deeper than the canvas, for windows of other shapes.
            new Stagenode("Slab", Rect.Around(0, -32, 3000, 240)) { new Picture(SlabArt.Slab(Coat.Frame, 48, 0)) { CatchesInput = true } },
            _places.Select(static place => place.Node),
        };
        foreach (var (button, _) in _places) button.InitializeButton(this);
    }

    public BottomBarState ViewType => BottomBarState.Navigation;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _featuresConfigProvider);
    }

    public override void Init()
    {
        OnTransitionOnCompleted += () => ActivateTouchable(_uiService.CurrentMenu);
        base.Init();
        _uiService.OnMenuChanged += ActivateTouchable;
    }

    /// <summary>Raises the place that belongs to a menu.</summary>
    public void ActivateTouchable(GameMenu menu)
    {
        foreach (var (button, _) in _places) button.Activate(button.AssociateView(menu));
    }

    public void DeselectAllButtons()
    {
        foreach (var (button, _) in _places) button.Activate(false);
    }

    /// <summary>Goes to a menu, but never away from a match.</summary>
    public void RequestShowMenu(GameMenu key)
    {
        if (_uiService.CurrentMenu != GameMenu.Board) _uiService.GoToMenu(key);
    }

    public void RequestShowPopup(PopupMenu key)
    {
        _uiService.ShowPopup(key);
        DeselectAllButtons();
    }

    protected override void OnDestroy()
    {
        if (_uiService != null) _uiService.OnMenuChanged -= ActivateTouchable;
    }

    protected override void EnableView()
    {
        ArrangePlaces(IsOpen);
        base.EnableView();
    }

    /// <summary>Gives the open places equal parts of the bar.</summary>
    internal void ArrangePlaces(Predicate<GameMenu> isOpen)
    {
        var shown = 0;
        foreach (var (button, node) in _places)
            if (node.Active = isOpen(button.ViewMenu)) shown++;
        var x = (1 - shown) * PlaceWidth / 2;
        foreach (var (_, node) in _places.Where(static place => place.Node.Active))
        {
            node.Position = new(x, 0);
            x += PlaceWidth;
        }
    }

    private static (INavigationButton, Stagenode) Place(string name, Sprite sign, LockableTouchable button)
    {
        var look = new PlaceLook(name, sign);
        var node = new Stagenode(name, Rect.Around(0, 0, PlaceWidth, 1920 - Grid.Bar))
        {
            button, look, new Button(), new SoundsByItself(), new TouchSound { Sound = new(UiSounds.Tab, .04f) },
            look.Quiet, look.Raised,
        };
        return ((INavigationButton)button, node);
    }

    private bool IsOpen(GameMenu menu) => _uiService.HasView(menu) && menu switch
    {
        GameMenu.Collection => _featuresConfigProvider.GetFeatureState("collectionViewEnable"),
        GameMenu.Customization => !_featuresConfigProvider.GetFeatureState("collectionViewEnable"),
        _ => true,
    };

    /// <summary>How a place looks: quiet, or raised where the player is; dimmed with a padlock while it is locked.</summary>
    private sealed class PlaceLook(string name, Sprite sign) : Stagelet, IActivatable, ILockable
    {
        private readonly Stagenode _lock = new("Lock", Rect.Around(40, 4, 44, 44)) { new Picture(GemArt.Lock) };
        private readonly Picture _sign = new(sign) { Color = Words.Soft };

        public Stagenode Quiet { get; } = new Stagenode("Quiet").Fill();

        public Stagenode Raised { get; } = new Stagenode("Raised")
        {
            new ClipPlayer(Motions.Rise) { PlaysOnEnable = true },
            new Stagenode("Tab", Rect.Around(0, 32, 200, 192)) { new Picture(SlabArt.Slab(Coat.Lilac, 48, 12)) },
            new Stagenode("Sign", Rect.Around(0, 56, 104, 104)) { new Picture(sign) },
            new Stagenode("Name", Rect.Around(0, -24, PlaceWidth, 40)) { new Label(name, Coat.Lilac.Words(Words.Tag)) },
        }.Fill();

        public void Activate(bool isActive) => (Quiet.Active, Raised.Active) = (!isActive, isActive);

        public void Lock(bool locked)
        {
            _lock.Active = locked;
            _sign.Color = Words.Soft with { A = locked ? .5f : 1 };
        }

        protected override void Awake()
        {
            Quiet.Add(new Stagenode("Sign", Rect.Around(0, 28, 80, 80)) { _sign });
            Quiet.Add(new Stagenode("Name", Rect.Around(0, -36, PlaceWidth, 40)) { new Label(name, Words.Caption) });
            Quiet.Add(_lock);
            Raised.Active = _lock.Active = false;
        }
    }
}
