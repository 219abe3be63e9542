using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>How a thing of the inventory looks and what is said of it.</summary>
/// <param name="Boost">What it does on the board, if anything.</param>
/// <param name="Needed">Of shards: how many make the thing.</param>
sealed record ItemLook(string Name, Sprite Picture, string Text, int Amount, BoostKind? Boost = null, int Needed = 0)
{
    public bool IsShard => Needed > 0;

    /// <summary>Perks and stones are there or not.</summary>
    public string Count => IsShard ? $"{Amount}/{Needed}" : Boost is { IsPerk: false } ? $"×{Amount}" : "";

    public static ItemLook Of(InventoryItemDisplay.ItemCache item)
    {
        var amount = item.MultiWare.Amount;
        var ware = item.Ware ?? item.MultiWare.Ware!;
        return ware switch
        {
            _ when ware.GetContent<Powerup>() is { } powerup => BoostKind.Find(powerup.ID) is { } kind
                ? new(powerup.PowerupName, kind.Tile, kind.Effect, amount, kind)
                : new(powerup.PowerupName, powerup.Image ?? Signs.Mystery, powerup.PowerupDescription, amount),
            _ when ware.GetContent<PerkShard>() is { } shard => new(shard.ShardName, shard.Icon ?? Signs.Mystery, $"{shard.RequiredCount} of them make the perk.", amount, Needed: shard.RequiredCount),
            _ when ware.GetContent<StoneShard>() is { } shard => new(shard.ShardName, shard.Icon ?? Signs.Mystery, $"{shard.TotalShards} of them make the stone.", amount, Needed: shard.TotalShards),
            _ => new(ware.Name, ware.Image ?? StoneArt.Glass[0], "", 1),
        };
    }
}
