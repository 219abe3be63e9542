using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Players;
using Varnolo.Sound;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus;

/// <summary>
/// The bar of buttons below the menus. The icons are lilac, except for the current menu's, which is raised and white. Menus without a view have no button.
/// </summary>
public sealed partial class NavigationBar : View, IView<BottomBarState>
{
    private readonly List<(INavigationButton Button, Stagenode Node)> _places;
    private readonly NavigationButton _collectionButton = new() { ViewMenu = GameMenu.Collection };

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial IPwFService PwFService { get; }
    [Injected] private partial IUiReferenceStoreService SceneReferences { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    public NavigationBar()
    {
        _places =
        [
            BuildPlace(Phrases.PlaceShop, MenuIcons.Shop, new NavigationButton { ViewMenu = GameMenu.Store }, badge: new AdDiscoverer()),
            // Only one of the next two buttons is shown, depending on whether the collection is enabled.
            BuildPlace(
                Phrases.PlaceStyle, MenuIcons.Style, new NavigationButton { ViewMenu = GameMenu.Customization }, badge: new CustomizationDiscoverer()),
            BuildPlace(Phrases.PlaceStyle, MenuIcons.Style, _collectionButton, badge: new CustomizationDiscoverer()),
            BuildPlace(Phrases.PlaceMap, MenuIcons.Map, new NavigationButton { ViewMenu = GameMenu.Saga }),
            BuildPlace(
                Phrases.PlaceBoosts,
                MenuIcons.Bolt,
                new NavigationButton { ViewMenu = GameMenu.Inventory, LockedViewMenu = GameMenu.InventoryLocked },
                badge: new PowerupDiscoverer()),
            BuildPlace(
                Phrases.PlaceDuel,
                MenuIcons.Duel,
                new HybridNavigationButton { ViewMenu = GameMenu.Pvp, LockedViewPopup = PopupMenu.PvPLockedPopup },
                badge: new OnlineDiscoverer()),
            BuildPlace(
                Phrases.PlaceFriends,
                MenuIcons.Friends,
                new HybridNavigationButton { ViewMenu = GameMenu.PwFHome, LockedViewPopup = PopupMenu.PwFLockedPopup }),
        ];
        Content = new PlaceBar([.. _places.Select(static place => place.Node)]).AtBottom();
        foreach (var (button, _) in _places) button.ConnectTo(this);
    }

    public BottomBarState ViewType => BottomBarState.Navigation;

    public override void Init()
    {
        OnTransitionOnCompleted += () => ActivateTouchable(UIService.CurrentMenu);
        base.Init();
        UIService.OnMenuChanged += ActivateTouchable;
        var owned = CharacterManager.Player.MultiWareInventory;
        owned.InventoryUpdated += LockBoosts;
        Own(
            new Subscription(() => UIService.OnMenuChanged -= ActivateTouchable),
            new Subscription(() => owned.InventoryUpdated -= LockBoosts));
        PointIntroductionsAtButtons(SceneReferences.UiReferenceStore);
    }

    /// <summary>Highlights the button that a menu belongs to.</summary>
    public void ActivateTouchable(GameMenu menu)
    {
        foreach (var (button, _) in _places)
        {
            var belongsToMenu = PlaceOrder.AreInSamePlace(menu, button.ViewMenu);
            button.Activate(belongsToMenu);
        }
    }

    public void DeselectAllButtons()
    {
        foreach (var (button, _) in _places) button.Activate(false);
    }

    /// <summary>Opens a menu, unless the player is in a match.</summary>
    public void RequestShowMenu(GameMenu key)
    {
        if (UIService.CurrentMenu != GameMenu.Board) UIService.GoToMenu(key);
    }

    public void RequestShowPopup(PopupMenu key)
    {
        UIService.ShowPopup(key);
        DeselectAllButtons();
    }

    /// <summary>Shows that the collection contains something new, until the player opens it.</summary>
    public void AnnounceNewSkin() => _collectionButton.AnnounceNews();

    protected override void EnableView()
    {
        // Enable the buttons before locking them, because they only find their padlocks when they are first enabled.
        base.EnableView();
        ArrangePlaces(IsAvailable);
        LockPlace(GameMenu.Pvp, !PvPService.IsPvPUnlocked);
        LockPlace(GameMenu.PwFHome, !PwFService.IsPwFUnlocked);
        LockBoosts();
    }

    /// <summary>Shows only the buttons of menus that the player can open.</summary>
    internal void ArrangePlaces(Predicate<GameMenu> isAvailable)
    {
        foreach (var (button, place) in _places) place.Active = isAvailable(button.ViewMenu);
    }

    /// <summary>Builds the node of a button: its name and icon, with the components that react to taps.</summary>
    /// <param name="button">Handles taps.</param>
    /// <param name="badge">Marks the place while its menu contains something new.</param>
    private static (INavigationButton, Stagenode) BuildPlace<TButton>(CombinedText name, Sprite icon, TButton button, Discoverer? badge = null)
        where TButton : LockableTouchable, INavigationButton
    {
        var look = new NavigationPlace(name, icon);
        if (button is NavigationButton navigationButton) navigationButton.News = look.News;
        Stagenode node = look;
        node.Add(button);
        // This second button only animates the press. Its usual sound is replaced by another.
        node.Add(new Button());
        node.Add(new HasOwnSound());
        node.Add(new TouchSound { Sound = new(UiSounds.Tab, Noise.SlightVariation) });
        if (badge != null) node.Add(badge);
        return (button, node);
    }

    /// <summary>Sets the buttons at which the introduction to the skins points.</summary>
    private void PointIntroductionsAtButtons(IUiReferenceStore steps)
    {
        var styleMenu = IsAvailable(GameMenu.Collection) ? GameMenu.Collection : GameMenu.Customization;
        steps.CosmeticsButtonStep.HighlightTarget = Find(styleMenu).Node;
        steps.CosmeticsHomeAwait.HighlightTarget = Find(GameMenu.Saga).Node;
    }

    private (INavigationButton Button, Stagenode Node) Find(GameMenu menu) => _places.Find(place => place.Button.ViewMenu == menu);

    /// <summary>Updates the padlock of the inventory, which the first chest can unlock while the bar is visible.</summary>
    private void LockBoosts() => LockPlace(GameMenu.Inventory, !InventoryUnlocks.IsInventoryUnlocked(CharacterManager.Player));

    private void LockPlace(GameMenu menu, bool isLocked) => Find(menu).Button.Lock(isLocked);

    private bool IsAvailable(GameMenu menu) => UIService.HasView(menu) && menu switch
    {
        GameMenu.Collection => Features.GetFeatureState("collectionViewEnable"),
        GameMenu.Customization => !Features.GetFeatureState("collectionViewEnable"),
        GameMenu.Pvp => Features.GetFeatureState("pvpEnable"),
        GameMenu.PwFHome => Features.GetFeatureState("playWithFriendsEnable"),
        _ => true,
    };
}
