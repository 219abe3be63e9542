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
    public CombinedText Count
    {
        get
        {
            if (IsShard) return Phrases.NumberOf(Amount, Needed);
            return IsBoost ? Numbers.Times(Amount) : CombinedText.Empty;
        }
    }

    /// <summary>How many of a boost the player has, and what it costs to use one. Empty for other items.</summary>
    public CombinedText Facts
    {
        get
        {
            if (!IsBoost) return CombinedText.Empty;
            return Cost > 0 ? Phrases.InventoryAmountAndCost(Amount, Cost) : Phrases.InventoryAmount(Amount);
        }
    }

    private bool IsBoost => Boost is { IsPerk: false };

    public static ItemLook Of(InventoryItemDisplay.ItemCache item)
    {
        var amount = item.MultiWare.Amount;
        var ware = item.AnyWare;
        if (ware.GetContent<Powerup>() is { } powerup) return OfPowerup(powerup, amount);
        if (ware.GetContent<PerkShard>() is { } perkShard)
        {
            var needed = perkShard.RequiredCount;
            return OfShard(perkShard.ShardName, perkShard.Icon, Phrases.InventoryPerkShards(needed), amount, needed);
        }
        if (ware.GetContent<StoneShard>() is { } stoneShard)
        {
            var needed = stoneShard.TotalShards;
            return OfShard(stoneShard.ShardName, stoneShard.Icon, Phrases.InventoryStoneShards(needed), amount, needed);
        }
        var buffs = ware.GetContent<Ball>()?.Buffs ?? [];
        var text = buffs.Count > 0 ? CombinedText.Empty : Phrases.InventoryPlainStone;
        return new ItemLook(CombinedText.FromTable(ware.Name), ware.Image ?? StoneArt.Glass[0], text, Amount: 1) { Buffs = buffs };
    }

    private static ItemLook OfPowerup(Powerup powerup, int amount)
    {
        if (BoostKind.Find(powerup.ID) is { } kind) return new ItemLook(kind.Label, kind.Tile, kind.Effect, amount, kind, powerup.GetCost());
        var name = CombinedText.FromTable(powerup.PowerupName);
        return new ItemLook(name, powerup.Image ?? MenuIcons.Mystery, CombinedText.FromTable(powerup.PowerupDescription), amount);
    }

    private static ItemLook OfShard(string name, Sprite? icon, CombinedText text, int amount, int needed) =>
        new(BoostKind.NameOf(name), icon ?? MenuIcons.Mystery, text, amount, Needed: needed);
}
