using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

/// <summary>A menu to which the navigation bar leads, in the evening light. Escape leads back to the map.</summary>
public abstract class PlaceMenu : View, IView<GameMenu>
{
    private UIService _uiService = null!;

    protected PlaceMenu() => WayOut = GoToMap;

    public abstract GameMenu ViewType { get; }

    protected UIService UIService => _uiService;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _uiService);

    protected static Stagenode BuildEvening() => new("Evening") { new FillsWindow(), new Picture(BackdropArt.Dusk) { CatchesInput = true } };

    protected override void EnableView()
    {
        base.EnableView();
        _uiService.ShowMenuBars();
    }

    protected void GoToMap() => _uiService.GoToMenu(GameMenu.Saga);
}
