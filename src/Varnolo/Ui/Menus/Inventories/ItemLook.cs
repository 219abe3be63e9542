using Stagix;
using Varnolo.Art;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>How a thing of the inventory looks and what is said of it.</summary>
/// <param name="Boost">What it does on the board, if anything.</param>
/// <param name="Cost">The stones that each use takes.</param>
/// <param name="Needed">Of shards: how many make the thing.</param>
sealed record ItemLook(CombinedText Name, Sprite Picture, CombinedText Text, int Amount, BoostKind? Boost = null, int Cost = 0, int Needed = 0)
{
    public bool IsShard => Needed > 0;

    /// <summary>What a stone does for its player.</summary>
    public IReadOnlyList<PlayerBuff> Buffs { get; init; } = [];

    /// <summary>Perks and stones are there or not.</summary>
    public CombinedText Count => IsShard ? Phrases.NumberOf(Amount, Needed) : Boost is { IsPerk: false } ? Numbers.Times(Amount) : CombinedText.Empty;

    /// <summary>How many there are of a boost, and what its use costs.</summary>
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
                : new(CombinedText.FromTable(powerup.PowerupName), powerup.Image ?? Signs.Mystery, CombinedText.FromTable(powerup.PowerupDescription), amount),
            _ when ware.GetContent<PerkShard>() is { } shard => new(
                BoostKind.NameOf(shard.ShardName), shard.Icon ?? Signs.Mystery, Phrases.InventoryPerkShards(shard.RequiredCount), amount,
                Needed: shard.RequiredCount),
            _ when ware.GetContent<StoneShard>() is { } shard => new(
                BoostKind.NameOf(shard.ShardName), shard.Icon ?? Signs.Mystery, Phrases.InventoryStoneShards(shard.TotalShards), amount,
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
