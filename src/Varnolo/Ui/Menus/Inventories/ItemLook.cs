using Stagix;
using Varnolo.Art;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>The picture and description of an item in the inventory.</summary>
/// <param name="Boost">The boost or perk, if the item is one.</param>
/// <param name="Cost">The number of stones that each use costs.</param>
/// <param name="Needed">For shards: how many make a whole item.</param>
sealed record ItemLook(CombinedText Name, Sprite Picture, CombinedText Text, int Amount, BoostKind? Boost = null, int Cost = 0, int Needed = 0)
{
    public bool IsShard => Needed > 0;

    /// <summary>The effects of a stone in matches.</summary>
    public IReadOnlyList<PlayerBuff> Buffs { get; init; } = [];

    /// <summary>The number on the item's tile. Empty for perks and stones, because players can only have one of each.</summary>
    public CombinedText Count => IsShard ? Phrases.NumberOf(Amount, Needed) : Boost is { IsPerk: false } ? Numbers.Times(Amount) : CombinedText.Empty;

    /// <summary>How many of a boost the player has, and what it costs to use one. Empty for other items.</summary>
    public CombinedText Facts =>
        Boost is not { IsPerk: false } ? CombinedText.Empty : Cost > 0 ? Phrases.InventoryAmountAndCost(Amount, Cost) : Phrases.InventoryAmount(Amount);

    public static ItemLook Of(InventoryItemDisplay.ItemCache item)
    {
        var amount = item.MultiWare.Amount;
        var ware = item.Ware ?? item.MultiWare.Ware!;
        return ware switch
        {
            _ when ware.GetContent<Powerup>() is { } powerup => BoostKind.Find(powerup.ID) is { } kind
                ? new(kind.Label, kind.Tile, kind.Effect, amount, kind, powerup.GetCost())
                : new(CombinedText.FromTable(powerup.PowerupName), powerup.Image ?? MenuIcons.Mystery,
                    CombinedText.FromTable(powerup.PowerupDescription), amount),
            _ when ware.GetContent<PerkShard>() is { } shard => new(
                BoostKind.NameOf(shard.ShardName), shard.Icon ?? MenuIcons.Mystery, Phrases.InventoryPerkShards(shard.RequiredCount), amount,
                Needed: shard.RequiredCount),
            _ when ware.GetContent<StoneShard>() is { } shard => new(
                BoostKind.NameOf(shard.ShardName), shard.Icon ?? MenuIcons.Mystery, Phrases.InventoryStoneShards(shard.TotalShards), amount,
                Needed: shard.TotalShards),
            _ when ware.GetContent<Ball>() is { Buffs: { Count: > 0 } buffs } => new(
                CombinedText.FromTable(ware.Name), ware.Image ?? StoneArt.Glass[0], CombinedText.Empty, 1)
            {
                Buffs = buffs,
            },
            _ => new(CombinedText.FromTable(ware.Name), ware.Image ?? StoneArt.Glass[0], Phrases.InventoryPlainStone, 1),
        };
    }
}
