using Stagix;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Shown in place of the inventory until the player has something to put in it.</summary>
internal sealed class InventoryLockedMenu : PlaceMenu
{
    public InventoryLockedMenu() => Content = new Stagenode("Inventory locked")
    {
        BuildEvening(),
        LockedNote.BuildForBoosts(new MainButton(Phrases.ButtonToTheMap, GoToMap)),
    }.Fill();

    public override GameMenu ViewType => GameMenu.InventoryLocked;
}
