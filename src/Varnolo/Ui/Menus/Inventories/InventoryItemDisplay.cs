using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>An item that the player owns, as a tile of an <see cref="InventoryDisplaySet"/>.</summary>
public sealed class InventoryItemDisplay(InventoryDisplaySet set, InventoryItemDisplay.ItemCache item, Card card) : Stagelet, SelectableDisplay.Selectable
{
    /// <summary>An item in the inventory. Stones are single wares. Of boosts, perks and shards, players can have several.</summary>
    /// <param name="Ware">The single ware, or null.</param>
    /// <param name="MultiWare">The counted ware, or an empty one.</param>
    public sealed record ItemCache(Ware? Ware, MultiWare MultiWare)
    {
        public ItemCache(Ware ware) : this(ware, default) { }

        public ItemCache(MultiWare multiWare) : this(null, multiWare) { }

        /// <summary>The ware of either kind.</summary>
        public Ware AnyWare => Ware ?? MultiWare.Ware!;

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
