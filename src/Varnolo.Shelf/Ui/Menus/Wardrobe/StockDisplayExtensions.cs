using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

internal static class StockDisplayExtensions
{
    extension(StockDisplay display)
    {
        /// <summary>Shows the wares of several stocks together.</summary>
        public void CollectAllStocks(IEnumerable<Stock> stocks)
        {
            var wares = stocks.SelectMany(static stock => stock.Inventory.Wares).Distinct();
            display.ShowStock(new Stock("", WareInventory.Make(wares)));
        }
    }
}
