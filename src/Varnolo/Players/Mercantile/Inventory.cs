using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>The wares that a player owns or wears.</summary>
public abstract class Inventory
{
    /// <summary>
    /// Raised after wares are added or removed, even if this changed nothing. Exceptions in handlers are logged and don't affect the change.
    /// </summary>
    public event Action? InventoryUpdated;

    /// <summary>One or more tags, separated by spaces. For example <see cref="WareInventory.EquippedTag"/>.</summary>
    public string? Tag { get; set; }

    public bool HasTag(string checkTag) => Tag != null && Tag.Split(' ').Contains(checkTag, StringComparer.InvariantCultureIgnoreCase);

    internal void RaiseUpdated() => InventoryUpdated.Raise(nameof(Inventory));

    /// <summary>Removes all handlers of <see cref="InventoryUpdated"/>.</summary>
    public static void ClearListeners(Inventory inventory) => inventory.InventoryUpdated = null;
}
