namespace Varnolo.Players.Mercantile;

/// <summary>Members of <see cref="Stock"/> that the game doesn't use.</summary>
internal static class StockExtensions
{
    extension(Stock stock)
    {
        /// <summary>Adds the player's wares that could be in the stock but aren't.</summary>
        public void AddStockableWares(WareInventory owned)
        {
            foreach (var ware in stock.GetStockableWares(owned)) stock.Inventory.AddWare(ware);
        }
    }
}
