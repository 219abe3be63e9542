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

namespace Varnolo.App;

/// <summary>
/// The scene of all menus, bars and popups. Each room of screens has a method that builds its views; a view finds its
/// layer by the region that it belongs to.
/// </summary>
internal static class MainScene
{
    public const int BuildIndex = 1;

    /// <summary>Who builds the views of the game. Add those of a new room here.</summary>
    private static readonly Func<IEnumerable<Stagenode>>[] Rooms =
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

    /// <summary>Done when the first screen stands.</summary>
    internal static Task StartScreens() =>
        ServicesConfigurationProvider.Instance.GetServicesConfiguration<MainSceneInitializer>().Registry.GetService<IUiReferenceStoreService>()!.Initialize();

    /// <summary>Those who look after the whole game: its settings and its music.</summary>
    internal static Stagenode BuildManagers() => new("Managers")
    {
        new Initializer(), new TimeTicker(), new SettingsManager(), new EconomicManager(), new SocialManager(), new ConnectionManager(),
        new MultiplayerManager(),
        new SoundManager { BackgroundMusic = [new(Clips.Music[0]) { NoiseSetName = NoiseManager.MusicName }] },
    };

    /// <summary>All of it takes longer than a frame, so there are pauses.</summary>
    public static IEnumerable<Stagenode?> Build()
    {
        var views = new List<Stagenode>();
        foreach (var build in Rooms)
        {
            views.AddRange(build());
            yield return null;
        }
        // Until a view is shown, nothing in it even wakes.
        foreach (var view in views)
            if (view.Get<View>()?.Content is { } content) content.Active = false;

        var popups = Layer<PopupMenu>();
        // Signs on the board and drop-downs hang over their neighbours, but never over a popup.
        var inFront = new Stagenode("In front")
        {
            Layer<PopupBackcast>(), popups,
            GachaBoxOpenDisplay.Build(),
            Grid.At("Connectivity check", 340, Grid.Top, 400, 120, new ConnectivityCheckDisplay()),
            new Stagenode("Notices") { new ConnectivityDisplay(), new SaveNotice(), new LeftLevelNotice() }.Fill(),
        }.Fill();
        inFront.Order = 3;
        var controller = new UIController();
        var references = new UiReferenceStore { UIController = controller };
        var screens = new Stagenode("Screens")
        {
            controller, references, new FirstLook(),
            Layer<MenuBackground>(), Layer<GameMenu>(), Layer<LeftSideMenu>(),
            Layer<AccessPointViewState>(), Layer<BottomBarState>(), Layer<TopBarState>(),
            new Stagenode("Online") { new UnableToConnectPopUpDisplay() },
            Grid.At("No connection", 1080 - Grid.Margin - 40, 116, 40, 40, new NoConnectionDisplay()),
            inFront,
        }.Fill();
        screens.Add(new UIManager { GameUI = screens, Popups = popups });
        yield return LegacyBoard.OlderBoardScene.Build();
        yield return screens;
        yield return Introductions.Build(screens, references);
        yield return BuildManagers();
        yield return new Stagenode("First screen") { new OnboardSequenceManager(), new GameStatTracker(), new FirstScreen(), new MusicGuide() };

        Stagenode Layer<TEnum>() where TEnum : struct, Enum =>
            new Stagenode(typeof(TEnum).Name) { views.Where(static view => view.Get<IView<TEnum>>() != null) }.Fill();
    }
}
