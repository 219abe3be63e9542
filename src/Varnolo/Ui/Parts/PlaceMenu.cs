using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Parts;

/// <summary>A menu in the navigation bar, with an evening background. Escape returns to the map.</summary>
public abstract partial class PlaceMenu : View, IView<GameMenu>
{
    [Injected] protected partial UIService UIService { get; }

    protected PlaceMenu() => OnDismiss = GoToMap;

    public abstract GameMenu ViewType { get; }

    protected static Stagenode BuildEvening() => new("Evening") { new FillsWindow(), new Picture(BackdropArt.Dusk) { CatchesInput = true } };

    protected override void EnableView()
    {
        base.EnableView();
        SetBars();
    }

    /// <summary>Shows the bars above and below the menu. Overrides must set each bar only once, because every change is animated.</summary>
    protected virtual void SetBars() => UIService.ShowMenuBars();

    protected void GoToMap() => UIService.GoToMenu(GameMenu.Saga);
}
