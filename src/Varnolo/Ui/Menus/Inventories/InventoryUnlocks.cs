using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Which parts of the inventory the player has unlocked, by what they own.</summary>
internal static class InventoryUnlocks
{
    /// <summary>Whether the player has a boost or perk. Otherwise the whole inventory is locked.</summary>
    public static bool IsInventoryUnlocked(PlayerProfile player) => player.MultiWareInventory.GetMultiWaresWithContent<Powerup>().Count > 0;

    /// <summary>Whether the player has a stone besides the default one, or has had a shard of one.</summary>
    public static bool AreStonesUnlocked(PlayerProfile player) =>
        player.ShardsUnlocked || player.Inventory.GetWares<Ball>().Except(player.DefaultInventory.Wares).Any();

    public static bool HasStoneShard(PlayerProfile player) => player.MultiWareInventory.GetMultiWaresWithContent<StoneShard>().Count > 0;

    /// <summary>
    /// Unlocks the stones for good if the player has a shard of one, because they may use it up later. Does nothing while the player owns a stone besides the
    /// default one.
    /// </summary>
    public static void UnlockStonesWithShard(PlayerProfile player)
    {
        if (AreStonesUnlocked(player)) return;
        if (HasStoneShard(player)) player.UnlockShards();
    }

    /// <summary>Unlocks the perks for good if the player has a perk or a shard of one.</summary>
    public static void UnlockPerksWithItem(PlayerProfile player)
    {
        if (player.PerksUnlocked) return;
        var owned = player.MultiWareInventory;
        var hasShard = owned.GetMultiWaresWithContent<PerkShard>().Count > 0;
        var hasPerk = owned.GetMultiWareContents<Powerup>().Exists(static powerup => powerup.IsPerk);
        if (hasShard || hasPerk) player.UnlockPerks();
    }
}
