using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using static Varnolo.Ui.Menus.Inventories.InventoryItemDisplay;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>The contents of the inventory's pages, in the order in which the player received them.</summary>
internal static class InventoryItems
{
    public static IEnumerable<ItemCache> Boosts(PlayerProfile player) => Counted<Powerup>(player, static powerup => powerup.IsBoost);

    /// <summary>Returns perks, and the shards of perks that the player doesn't have yet.</summary>
    public static IEnumerable<ItemCache> Perks(PlayerProfile player) =>
        [.. Counted<Powerup>(player, static powerup => powerup.IsPerk), .. Counted<PerkShard>(player)];

    /// <summary>Returns all stones except the default one, and the shards of stones that the player doesn't have yet.</summary>
    public static IEnumerable<ItemCache> Stones(PlayerProfile player) =>
    [
        .. player.Inventory.GetWares<Ball>().Except(player.DefaultInventory.Wares).Select(static ware => new ItemCache(ware)),
        .. Counted<StoneShard>(player),
    ];

    /// <summary>Returns the items with a count whose content has the type and meets the condition.</summary>
    private static IEnumerable<ItemCache> Counted<T>(PlayerProfile player, Predicate<T>? condition = null) where T : class
    {
        condition ??= static _ => true;
        return player.MultiWareInventory.MultiItems
            .Where(item => item.Ware?.GetContent<T>() is { } content && condition(content))
            .Select(static item => new ItemCache(item));
    }
}
