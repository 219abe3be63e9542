using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Cosmetics;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Menus.Wardrobe;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>The player's avatar, boards and stones. New ones are marked on their tab and in the navigation bar.</summary>
public sealed partial class CollectiblesMenuView : PlaceMenu
{
    private readonly AvatarCosmeticsView _avatarCosmeticsView = new();
    private readonly BoardCosmeticsView _boardCosmeticsView = new();
    private readonly StonesCosmeticsView _stonesCosmeticsView = new();
    private readonly CollectionViewController _collectionViewController = new();
    private readonly TabRow _tabs = new(Phrases.CollectionAvatar, Phrases.CollectionBoards, Phrases.CollectionStones);
    private readonly NavigationBar _navigationBar;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial HomeNews HomeNews { get; }

    private GameMenu _sourceView = GameMenu.Saga;
    private bool _isFirstOpen;

    /// <summary>Whether the player has won a board or stones and hasn't looked at them.</summary>
    public bool HasNewSkin => NewSkinTab != null;

    /// <summary>The tab with the new skin, or null if there is none.</summary>
    public Stagenode? NewTab => NewSkinTab is { } tab ? _tabs.GetTab((int)tab) : null;

    /// <summary>The tile of the new skin, or null if the open tab has none.</summary>
    public Stagenode? NewTile => _collectionViewController.CurrentTab switch
    {
        CollectionView.Board => _boardCosmeticsView.NewTile,
        CollectionView.Stones => _stonesCosmeticsView.NewTile,
        _ => null,
    };

    private CollectionView? NewSkinTab
    {
        get
        {
            // A tab is also marked for skins that are still locked, so check for unlocked ones.
            if (NewsOf(CollectionView.Board).IsUndiscovered && _boardCosmeticsView.HasNewSkin) return CollectionView.Board;
            if (NewsOf(CollectionView.Stones).IsUndiscovered && _stonesCosmeticsView.HasNewSkin) return CollectionView.Stones;
            return null;
        }
    }

    public CollectiblesMenuView(NavigationBar navigationBar)
    {
        _navigationBar = navigationBar;
        Content = new Stagenode("Collection")
        {
            BuildEvening(),
            new Stagenode("Tabs")
            {
                _collectionViewController,
                // Convert the views, so that each gets a node of its own. Otherwise, they would all be added to this one.
                (Stagenode)_avatarCosmeticsView,
                (Stagenode)_boardCosmeticsView,
                (Stagenode)_stonesCosmeticsView,
            }.Fill(),
            new Stagenode("Top") { new RtlLayout(), PagePart.TopRight(Grid.Top, _tabs.At(Grid.Margin, Grid.Top)) }.Fill(),
            new Stagenode("News") { new CustomizationDiscoverer { Discoverable = NewsOf(CollectionView.Avatar) } },
        }.Fill();
    }

    /// <summary>Raised when the player has won a board or stones.</summary>
    public event Action? OnNewSkin;

    public override GameMenu ViewType => GameMenu.Collection;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        // These two need their services before they are first shown. The avatar's view has none.
        _boardCosmeticsView.ResolveDependencies(dependencyResolver);
        _stonesCosmeticsView.ResolveDependencies(dependencyResolver);
    }

    public override void Init()
    {
        base.Init();
        FollowNews(_boardCosmeticsView);
        FollowNews(_stonesCosmeticsView);
        if (Features.GetFeatureState("collectionViewEnable")) _collectionViewController.Init();
        UIService.OnMenuChanged += RememberSource;
        Own(new Subscription(() => UIService.OnMenuChanged -= RememberSource));
    }

    /// <summary>Whether the player has never looked at any skins except those in use.</summary>
    public bool IsFirstTimeOpeningMenu() => _boardCosmeticsView.FirstTimeViewed() && _stonesCosmeticsView.FirstTimeViewed();

    protected override void EnableView()
    {
        _isFirstOpen |= IsFirstTimeOpeningMenu();
        base.EnableView();
        _avatarCosmeticsView.MenuOpened();
        _boardCosmeticsView.MenuOpened();
        _stonesCosmeticsView.MenuOpened();
        ShowTab(CollectionView.Avatar, atOnce: true);
    }

    protected override void DisableView()
    {
        _avatarCosmeticsView.MenuLeft();
        base.DisableView();
    }

    /// <summary>Opens the tab that the player has tapped. If they tap during a transition, it opens afterwards, and only the last tap counts.</summary>
    protected override void UpdateView()
    {
        var tappedTab = (CollectionView)_tabs.OpenTab;
        if (tappedTab != _collectionViewController.CurrentTab) ShowTab(tappedTab);
    }

    /// <summary>Returns the badge that is visible while there is something new on a tab.</summary>
    private Discoverable NewsOf(CollectionView tab) => _tabs.NewsOf((int)tab);

    internal void ShowTab(CollectionView tab, bool atOnce = false)
    {
        if (!atOnce && _collectionViewController.IsViewTransitioning) return;
        _collectionViewController.ShowTabView(tab, atOnce);
        var hasNews = NewsOf(tab).IsUndiscovered;
        Tracking.Track(() => new OpenedCollectibleViewEvent(new($"{_sourceView}", $"{tab}", _isFirstOpen, hasNews, "new_cosmetic_visible")));
        _tabs.OpenTab = (int)tab;
        // New clothes stay marked until the player has looked at each of them.
        if (tab != CollectionView.Avatar) NewsOf(tab).SetUndiscovered(false);
        PaintAhead(tab);
    }

    /// <summary>Paints what the player may tap next, so that it appears immediately. Each added node removes itself when its pictures are painted.</summary>
    private void PaintAhead(CollectionView tab)
    {
        if (tab == CollectionView.Avatar) Node.Add(_avatarCosmeticsView.PaintAhead());
        Node.Add(SkinPreview.PaintAhead([.. _boardCosmeticsView.PreviewImages, .. _stonesCosmeticsView.PreviewImages]));
    }

    private void FollowNews<TSkin>(BaseCosmeticsView<TSkin> view) where TSkin : CataloguedCollectible
    {
        view.OnNewCosmeticAvailable += () => ShowNews(view.ViewType);
        view.OnCosmeticUnlocked += (skin, picture) => Announce(view.ViewType, skin, picture);
    }

    /// <summary>Shows a badge on the tab and in the navigation bar.</summary>
    internal void ShowNews(CollectionView tab)
    {
        _navigationBar.AnnounceNewSkin();
        NewsOf(tab).SetUndiscovered(true);
    }

    private void RememberSource(GameMenu menu)
    {
        if (menu != GameMenu.Collection) _sourceView = menu;
    }

    /// <summary>Marks the tab of a skin that the player has just won, and announces the skin on the map.</summary>
    private void Announce(CollectionView tab, Cosmetic skin, Sprite picture)
    {
        ShowNews(tab);
        OnNewSkin?.Invoke();
        HomeNews.Add(() =>
        {
            var name = CombinedText.FromTable(skin.ItemName);
            var text = tab == CollectionView.Board ? Phrases.CollectionNewBoard(name) : Phrases.CollectionNewStones(name);
            var card = new Card(picture) { IsBoard = skin is BoardCosmetic, Rarity = SkinPreview.FindRarity(skin.Rarity) };
            return Notice.Show(_navigationBar.Node, text, card: card);
        });
    }
}
