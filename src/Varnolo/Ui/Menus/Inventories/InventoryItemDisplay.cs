using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>An item that the player owns, as a tile of an <see cref="InventoryDisplaySet"/>.</summary>
public sealed class InventoryItemDisplay(InventoryDisplaySet set, InventoryItemDisplay.ItemCache item, Card card) : Stagelet, SelectableDisplay.Selectable
{
    /// <summary>An item in the inventory. Only one of the two values is set, depending on whether players can have several of the item.</summary>
    /// <param name="Ware">A stone, of which players have only one. Otherwise null.</param>
    /// <param name="MultiWare">A boost, perk or shard, and how many the player has. Empty for stones.</param>
    public sealed record ItemCache(Ware? Ware, MultiWare MultiWare)
    {
        public ItemCache(Ware ware) : this(ware, default) { }

        public ItemCache(MultiWare multiWare) : this(null, multiWare) { }

        /// <summary>Whether both items are the same ware. Ignores the count.</summary>
        public bool HasSameContent(ItemCache? other) => Ware == other?.Ware && MultiWare.Ware == other?.MultiWare.Ware;
    }

    public ItemCache Item => item;

    internal Card Card => card;

    /// <summary>Called when the player selects the item. Shows it in the large preview.</summary>
    public void OnSelect()
    {
        card.IsNew = false;
        set.UpdateDisplaySelected(this);
    }

    public bool IsSelectable() => true;

    /// <summary>Highlights the tile if the item is selected.</summary>
    public void OnDisplaySelect() => card.IsChosen = Node.Get<SelectableDisplay>()?.Selected == true;
}
