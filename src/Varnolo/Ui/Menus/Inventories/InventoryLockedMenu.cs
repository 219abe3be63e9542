using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Stands in the inventory's place as long as the player has nothing to put into it.</summary>
internal sealed class InventoryLockedMenu : PlaceMenu
{
    public InventoryLockedMenu() => Content = new Stagenode("Inventory locked")
    {
        BuildEvening(),
        LockedNote.Build(Phrases.InventoryNoBoosts, Phrases.InventoryNoBoostsText, new MainButton(Phrases.ButtonToTheMap, GoToMap)),
    }.Fill();

    public override GameMenu ViewType => GameMenu.InventoryLocked;
}

/// <summary>A page on which there is nothing yet: what will come, and from where.</summary>
static class LockedNote
{
    public static Stagenode Build(CombinedText headline, CombinedText text, MainButton? main = null) =>
        new PopupFrame(headline) { Hero = GemArt.Lock, Body = [new Paragraph(text)], Main = main };
}
