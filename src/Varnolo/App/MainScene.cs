using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Identity;
using Varnolo.Match.Session.Games;
using Varnolo.Onboarding;
using Varnolo.Settings;
using Varnolo.Sound;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Online;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Results;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>
/// The scene with all menus, bars and popups. Each module of screens has a method that builds its views, and each view is
/// placed in the layer of its region.
/// </summary>
internal static class MainScene
{
    public const int BuildIndex = 1;

    /// <summary>The methods that build the game's views. Each module with screens has one.</summary>
    private static readonly Func<IEnumerable<Stagenode>>[] ViewBuilders =
    [
        NavigationViews.Build,
        MatchViews.Build,
        MapViews.Build,
        MenusViews.Build,
        OnlineViews.Build,
        PopupsViews.Build,
        ResultsViews.Build,
        StoreViews.Build,
        static () => [new HowToPlayPopup()],
    ];

    /// <summary>Starts the screens, and completes when the first one is ready.</summary>
    internal static Task StartScreens()
    {
        var services = ServicesConfigurationProvider.Instance.GetServicesConfiguration<MainSceneInitializer>().Registry;
        // The service that gives others access to the screens also starts them.
        var screens = services.GetService<IUiReferenceStoreService>()!;
        return screens.Initialize();
    }

    /// <summary>The managers for the whole game, such as those for settings and music.</summary>
    internal static Stagenode BuildManagers() => new("Managers")
    {
        new Initializer(), new TimeTicker(), new SettingsManager(), new EconomicManager(), new SocialManager(), new ConnectionManager(),
        new MultiplayerManager(),
        new SoundManager { BackgroundMusic = [new(Clips.Music[0]) { NoiseSetName = NoiseManager.MusicName }] },
    };

    /// <summary>Builds the scene in several parts, because building everything takes longer than a frame. Null only ends the current frame.</summary>
    public static IEnumerable<Stagenode?> Build()
    {
        var views = new List<Stagenode>();
        foreach (var build in ViewBuilders)
        {
            views.AddRange(build());
            yield return null;
        }
        // Components in a view must not wake before the view is shown.
        foreach (var view in views)
            if (view.Get<View>()?.Content is { } content) content.Active = false;

        var references = new UiReferenceStore { UIController = new UIController() };
        var screens = BuildScreens(views, references);
        yield return LegacyBoard.OlderBoardScene.Build();
        yield return screens;
        yield return Introductions.Build(screens, references);
        yield return BuildManagers();
        yield return new Stagenode("First screen") { new OnboardSequenceManager(), new GameStatTracker(), new FirstScreen(), new MusicGuide() };
    }

    private static Stagenode BuildScreens(List<Stagenode> views, UiReferenceStore references)
    {
        var popups = BuildLayer<PopupMenu>(views);
        var screens = new Stagenode("Screens")
        {
            references.UIController,
            references,
            new StartupCurtain(),
            BuildLayer<MenuBackground>(views),
            BuildLayer<GameMenu>(views),
            BuildLayer<LeftSideMenu>(views),
            BuildLayer<AccessPointViewState>(views),
            BuildLayer<BottomBarState>(views),
            BuildLayer<TopBarState>(views),
            new Stagenode("Online") { new UnableToConnectPopUpDisplay() },
            Grid.At("No connection", Canvas.Width - 40, 0, 40, 40, new NoConnectionDisplay(), new ResizesInWideWindows(
                static window => Rect.Around(window.XMax - 20, Canvas.Height / 2 - 20, 40, 40))),
            BuildFront(BuildLayer<PopupBackcast>(views), popups),
        }.Fill();
        screens.Add(new UIManager { GameUI = screens, Popups = popups });
        return screens;
    }

    /// <summary>Builds everything that covers the other screens.</summary>
    private static Stagenode BuildFront(Stagenode popupBackcasts, Stagenode popups)
    {
        var front = new Stagenode("In front")
        {
            popupBackcasts,
            popups,
            GachaBoxOpenDisplay.Build(),
            Grid.At("Connectivity check", 340, Grid.Top, 400, 120, new ConnectivityCheckDisplay()),
            new Stagenode("Notices") { new ConnectivityDisplay(), new SaveNotice(), new LeftLevelNotice() }.Fill(),
        }.Fill();
        // Markers on the board and drop-downs are raised above their neighbours, but popups must still cover them.
        front.Order = 3;
        return front;
    }

    /// <summary>Builds a layer with all views of a region.</summary>
    private static Stagenode BuildLayer<TRegion>(List<Stagenode> views) where TRegion : struct, Enum =>
        new Stagenode(typeof(TRegion).Name) { views.Where(static view => view.Get<IView<TRegion>>() != null) }.Fill();
}
