namespace Varnolo.Players.Mercantile;

/// <summary>Members of <see cref="Inventory"/> that the game doesn't use.</summary>
internal static class InventoryExtensions
{
    extension(Inventory inventory)
    {
        /// <summary>Tells the listeners that the wares have changed. Doesn't change anything itself.</summary>
        public void UpdateInventory() => inventory.RaiseUpdated();
    }
}
