using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>An item that the player owns, as a tile of an <see cref="InventoryDisplaySet"/>.</summary>
public sealed class InventoryItemDisplay(InventoryDisplaySet set, InventoryItemDisplay.ItemCache item, Card card) : Stagelet, SelectableDisplay.Selectable
{
    /// <summary>An item in the inventory: either a single ware, or a ware with a count. The other one is empty.</summary>
    public sealed record ItemCache(Ware? Ware, MultiWare MultiWare)
    {
        public ItemCache(Ware ware) : this(ware, default) { }

        public ItemCache(MultiWare multiWare) : this(null, multiWare) { }

        /// <summary>Whether both items are the same ware. Ignores the count.</summary>
        public bool HasSameContent(ItemCache? other) => Ware == other?.Ware && MultiWare.Ware == other?.MultiWare.Ware;
    }

    public ItemCache Item => item;

    public void OnSelect()
    {
        card.IsNew = false;
        set.UpdateDisplaySelected(this);
    }

    public bool IsSelectable() => true;

    public void OnDisplaySelect() => card.IsChosen = Node.Get<SelectableDisplay>()?.Selected == true;
}
