namespace Varnolo.Match.Engine;

/// <summary>Changes how many of an item a player may still use in this match.</summary>
public static class InventoryChange
{
    public static bool CanPlay(MatchInventory? inventory, InventoryChangeMoveData change) =>
        inventory?.Find(change.InventoryType) is { } item && (long)item.Count + change.InventoryChangeAmount is >= 0 and <= int.MaxValue;

    /// <summary>An item that the inventory lacks is let be.</summary>
    public static void Execute(MatchInventory? inventory, InventoryChangeMoveData? change)
    {
        if (inventory?.Find(change?.InventoryType) is { } item) item.Count += change!.InventoryChangeAmount;
    }
}
