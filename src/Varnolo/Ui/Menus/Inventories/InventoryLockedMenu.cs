using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Stands in the inventory's place as long as the player has nothing to put into it.</summary>
public sealed class InventoryLockedMenu : View, IView<GameMenu>
{
    private UIService _uiService = null!;

    public InventoryLockedMenu()
    {
        WayOut = Leave;
        Content = new Stagenode("Inventory locked")
        {
            new Stagenode("Evening") { new FillsWindow(), new Picture(BackdropArt.Dusk) { CatchesInput = true } },
            LockedNote.Build("NO BOOSTS YET", "Boosts turn a match around. The boss of level 10 guards your first ones.", new MainButton("TO THE MAP", Leave)),
        }.Fill();
    }

    public GameMenu ViewType => GameMenu.InventoryLocked;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _uiService);

    protected override void EnableView()
    {
        base.EnableView();
        _uiService.SetBottomBar(BottomBarState.Navigation);
        _uiService.SetTopPanel(TopBarState.WalletBar);
    }

    private void Leave() => _uiService.GoToMenu(GameMenu.Saga);
}

/// <summary>A page on which there is nothing yet: what will come, and from where.</summary>
static class LockedNote
{
    public static Stagenode Build(string headline, string text, MainButton? main = null) => new PopupFrame(headline) { Hero = GemArt.Lock, Body = [new Paragraph(text)], Main = main };
}
