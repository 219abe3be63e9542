using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>How a thing of the inventory looks and what is said of it.</summary>
/// <param name="Boost">What it does on the board, if anything.</param>
/// <param name="Needed">Of shards: how many make the thing.</param>
sealed record ItemLook(CombinedText Name, Sprite Picture, CombinedText Text, int Amount, BoostKind? Boost = null, int Needed = 0)
{
    public bool IsShard => Needed > 0;

    /// <summary>Perks and stones are there or not.</summary>
    public CombinedText Count => IsShard ? Phrases.NumberOf(Amount, Needed) : Boost is { IsPerk: false } ? Numbers.Times(Amount) : CombinedText.Empty;

    public static ItemLook Of(InventoryItemDisplay.ItemCache item)
    {
        var amount = item.MultiWare.Amount;
        var ware = item.Ware ?? item.MultiWare.Ware!;
        return ware switch
        {
            _ when ware.GetContent<Powerup>() is { } powerup => BoostKind.Find(powerup.ID) is { } kind
                ? new(kind.Label, kind.Tile, kind.Effect, amount, kind)
                : new(CombinedText.FromTable(powerup.PowerupName), powerup.Image ?? Signs.Mystery, CombinedText.FromTable(powerup.PowerupDescription), amount),
            _ when ware.GetContent<PerkShard>() is { } shard => new(BoostKind.NameOf(shard.ShardName), shard.Icon ?? Signs.Mystery, Phrases.InventoryPerkShards(shard.RequiredCount), amount, Needed: shard.RequiredCount),
            _ when ware.GetContent<StoneShard>() is { } shard => new(BoostKind.NameOf(shard.ShardName), shard.Icon ?? Signs.Mystery, Phrases.InventoryStoneShards(shard.TotalShards), amount, Needed: shard.TotalShards),
            _ => new(CombinedText.FromTable(ware.Name), ware.Image ?? StoneArt.Glass[0], CombinedText.Empty, 1),
        };
    }
}
