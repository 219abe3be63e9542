using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>A catalogue of wares with a certain tag, or of any wares if the stock has no tag.</summary>
public sealed class Stock(string tag, WareInventory inventory) : Stageasset
{
    public string Tag { get; } = tag;
    public WareInventory Inventory { get; } = inventory;

    public bool CanHaveWare(Ware ware) => CanHaveWare(ware.Tag);

    public bool CanHaveWare(string tag) => string.IsNullOrWhiteSpace(Tag) || string.Equals(Tag, tag, StringComparison.InvariantCultureIgnoreCase);

    /// <summary>Returns the player's wares that could be in the stock but aren't.</summary>
    /// <param name="owned">The player's inventory.</param>
    public List<Ware> GetStockableWares(WareInventory owned) => owned.GetUnstockedWares(stock: Inventory).FindAll(CanHaveWare);
}
