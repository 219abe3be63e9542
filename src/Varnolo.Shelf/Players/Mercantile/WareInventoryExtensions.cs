namespace Varnolo.Players.Mercantile;

/// <summary>Members of <see cref="WareInventory"/> that the game doesn't use.</summary>
internal static class WareInventoryExtensions
{
    extension(WareInventory inventory)
    {
        /// <summary>A new, empty inventory for what an avatar wears.</summary>
        public static WareInventory Equipped => new() { Tag = WareInventory.EquippedTag };

        public Ware? GetWareWithContent<T>() where T : class => inventory.Wares.Find(static ware => ware.HasContent<T>());

        public Ware? GetWareWithContent<T>(T content) where T : class => inventory.Wares.Find(ware => ware.GetContent<T>() == content);

        /// <summary>Returns the wares of the stock that the player owns.</summary>
        public List<Ware> GetBoughtWares(WareInventory stock) => MercU.Intersect(stock.Wares, inventory.Wares);

        /// <summary>Returns the wares of the stock that the player doesn't own.</summary>
        public List<Ware> GetUnboughtWares(WareInventory stock) => MercU.Exclude(stock.Wares, inventory.Wares);

        public void RemoveDuplicates()
        {
            var wares = inventory.Wares.Distinct().ToArray();
            inventory.Wares.Clear();
            inventory.Wares.AddRange(wares);
            Log.Info("Removed duplicate item from inventory");
        }
    }
}
