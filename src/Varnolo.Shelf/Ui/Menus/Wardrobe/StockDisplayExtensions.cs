using Varnolo.Players.Mercantile;

namespace Varnolo.Ui.Menus.Wardrobe;

internal static class StockDisplayExtensions
{
    extension(StockDisplay display)
    {
        /// <summary>All wares that have a tile, in the order of the tiles.</summary>
        public WareInventory Inventory => WareInventory.Make(display.Wares);

        /// <summary>Creates the tiles if there are none yet, and marks those that the player uses.</summary>
        public void UpdateStock()
        {
            if (display.WareDisplays.Count > 0) display.UpdateWares();
            else if (display.Stock is { } stock) display.ShowStock(stock);
        }

        /// <summary>Shows the wares of several stocks together.</summary>
        public void CollectAllStocks(IEnumerable<Stock> stocks)
        {
            var wares = stocks.SelectMany(static stock => stock.Inventory.Wares).Distinct();
            display.ShowStock(new Stock("", WareInventory.Make(wares)));
        }
    }
}
