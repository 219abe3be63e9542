using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>What a player owns or wears. Displays follow it through its event.</summary>
public abstract class Inventory
{
    /// <summary>Raised after every change, and when nothing came of one. A listener that fails changes nothing about it.</summary>
    public event Action? InventoryUpdated;

    /// <summary>Words with a space between them, as "equipped".</summary>
    public string? Tag { get; set; }

    public bool HasTag(string checkTag) => Tag != null && Tag.Split(' ').Contains(checkTag, StringComparer.InvariantCultureIgnoreCase);

    public void UpdateInventory() => InventoryUpdated.Tell(nameof(Inventory));

    public static void ClearListeners(Inventory inventory) => inventory.InventoryUpdated = null;
}
