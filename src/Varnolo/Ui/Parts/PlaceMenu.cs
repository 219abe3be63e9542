using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Parts;

/// <summary>A menu to which the navigation bar leads, in the evening light. Escape leads back to the map.</summary>
public abstract partial class PlaceMenu : View, IView<GameMenu>
{
    [Injected] protected partial UIService UIService { get; }

    protected PlaceMenu() => WayOut = GoToMap;

    public abstract GameMenu ViewType { get; }

    protected static Stagenode BuildEvening() => new("Evening") { new FillsWindow(), new Picture(BackdropArt.Dusk) { CatchesInput = true } };

    protected override void EnableView()
    {
        base.EnableView();
        SetBars();
    }

    /// <summary>What stands above and below the menu. It is told once, since each bar glides.</summary>
    protected virtual void SetBars() => UIService.ShowMenuBars();

    protected void GoToMap() => UIService.GoToMenu(GameMenu.Saga);
}
