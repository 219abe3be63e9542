namespace Varnolo.Match.Engine;

/// <summary>Changes how many of an item a player can still use in this match.</summary>
internal static class InventoryChange
{
    public static bool CanPlay(MatchInventory? inventory, string? id, int amount) =>
        inventory?.Find(id) is { } item && (long)item.Count + amount is >= 0 and <= int.MaxValue;

    public static bool CanPlay(MatchInventory? inventory, InventoryChangeMoveData change) =>
        CanPlay(inventory, change.InventoryType, change.InventoryChangeAmount);

    /// <summary>Adds the amount, which can be negative, to the item's count. Does nothing if the inventory doesn't contain the item.</summary>
    public static void Execute(MatchInventory? inventory, string? id, int amount)
    {
        if (inventory?.Find(id) is { } item) item.Count += amount;
    }

    public static void Execute(MatchInventory? inventory, InventoryChangeMoveData? change) =>
        Execute(inventory, change?.InventoryType, change?.InventoryChangeAmount ?? 0);
}
