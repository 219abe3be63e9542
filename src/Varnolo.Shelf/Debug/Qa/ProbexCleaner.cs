using Varnolo.Debug.Overlay;
using Varnolo.Players;
using Varnolo.Players.Mercantile;

namespace Varnolo.Debug.Qa;

/// <summary>Lets a test runner find classes with methods to call before and after each test.</summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class CallbackAttribute : Attribute;

/// <summary>Removes all listeners of the player's inventories after a test, so that they don't affect the next one.</summary>
[Callback]
internal static class ProbexCleaner
{
    /// <summary>Called before each test. There is nothing to prepare.</summary>
    public static void Initialize() { }

    /// <summary>Called after each test.</summary>
    public static void Clean()
    {
        Log.Info("Custom cleaned");
        if (GameServices.Find<CharacterManager>()?.Player is not { } player) return;
        Inventory[] inventories =
        [
            player.MultiWareInventory,
            player.Inventory,
            player.EquippedInventory,
            player.UndiscoveredInventory,
            player.UndiscoveredMultiWareInventory,
        ];
        foreach (var inventory in inventories) Inventory.ClearListeners(inventory);
    }
}
