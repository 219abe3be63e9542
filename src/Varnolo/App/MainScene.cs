using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;

namespace Varnolo.App;

/// <summary>
/// The scene of all menus, bars and popups. Each room of screens has a method that builds its views; a view finds its
/// layer by the region that it belongs to.
/// </summary>
public static class MainScene
{
    public const int BuildIndex = 1;

    /// <summary>Every view of the game. Add those of a new room here.</summary>
    private static IEnumerable<Stagenode> BuildViews() =>
    [
        .. NavigationViews.Build(),
        .. PopupsViews.Build(),
    ];

    /// <summary>Done when the first screen stands.</summary>
    internal static Task StartScreens() =>
        ServicesConfigurationProvider.Instance.GetServicesConfiguration<MainSceneInitializer>().Registry.GetService<IUiReferenceStoreService>()!.Initialize();

    public static IEnumerable<Stagenode> Build()
    {
        Stagenode[] views = [.. BuildViews()];
        // Until a view is shown, nothing in it even wakes.
        foreach (var view in views)
            if (view.Get<View>()?.Content is { } content) content.Active = false;

        var controller = new UIController();
        yield return new Stagenode("Screens")
        {
            controller, new UiReferenceStore { UIController = controller },
            Layer<MenuBackground>(), Layer<GameMenu>(), Layer<LeftSideMenu>(),
            Layer<AccessPointViewState>(), Layer<BottomBarState>(), Layer<TopBarState>(),
            Layer<PopupBackcast>(), Layer<PopupMenu>(),
        }.Fill();
        yield return new Stagenode("First screen") { GameOptions.Current.Screen is { } screen ? new OpensScreen(screen) : new QuickMatch(StartScreens) };

        Stagenode Layer<TEnum>() where TEnum : struct, Enum => new Stagenode(typeof(TEnum).Name) { views.Where(static view => view.Get<IView<TEnum>>() != null) }.Fill();
    }
}
