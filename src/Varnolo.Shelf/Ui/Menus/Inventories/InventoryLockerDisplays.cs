using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Unlocks the inventory while the player has a boost or perk.</summary>
internal sealed class InventoryLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.MultiWareInventory)
{
    protected override bool OnShouldLock() => !InventoryUnlocks.IsInventoryUnlocked(Player);
}

/// <summary>Unlocks the stones while the player has one besides the default, and permanently once they have had a shard of one.</summary>
internal sealed class StonesLockerDisplay(PlayerProfile player) : PossessionLockerDisplay(player, player.Inventory)
{
    /// <summary>Unlocks the stones permanently if the player has a shard of one. Returns whether they are unlocked permanently.</summary>
    internal static bool TryUnlockWithShard(PlayerProfile player)
    {
        if (player.ShardsUnlocked) return true;
        var hasShard = InventoryUnlocks.HasStoneShard(player);
        if (hasShard) player.UnlockShards();
        return hasShard;
    }

    protected override void OnUpdateDisplay() => InventoryUnlocks.UnlockStonesWithShard(Player);

    protected override bool OnShouldLock() => !InventoryUnlocks.AreStonesUnlocked(Player);
}
