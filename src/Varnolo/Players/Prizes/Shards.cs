using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Players.Prizes;

/// <summary>A part of a stone. Players who collect enough parts get the stone. "Ball" in names means a stone.</summary>
public sealed class StoneShard(string shardName, Ware ballWare) : Stagelet, Ware.Content, Prize.MultiWareProviderAvailability
{
    public string ShardName { get; } = shardName;

    /// <summary>The stone that the player gets for the shards.</summary>
    public Ware BallWare { get; } = ballWare;
    public Sprite? Icon { get; init; }

    /// <summary>The level from which players can get shards.</summary>
    public int MinLevel { get; init; }

    /// <summary>How many shards the stone costs.</summary>
    public int TotalShards { get; init; }
    public CurrencyAmount CombinePrice { get; init; }
    public CurrencyAmount ShardValue { get; init; }

    public string GetTag() => "Shard";

    /// <summary>Whether the player still needs shards for the stone.</summary>
    /// <param name="multiWare">Says which ware this shard is. The amount in it isn't the player's, and is ignored.</param>
    public bool IsAvailable(PlayerProfile player, MultiWare multiWare)
    {
        var ownedShards = player.MultiWareInventory.GetMultiWareWithWare(multiWare.Ware).Amount;
        return player.ChallengeLevel >= MinLevel && !player.Inventory.HasWare(BallWare) && ownedShards < TotalShards;
    }
}

/// <summary>A part of a perk. The table of powerups defines how many the perk costs.</summary>
public sealed class PerkShard(string id, Ware perk, string perkId) : Stagelet, Ware.Content, Prize.MultiWareProviderAvailability
{
    public const string StaticTag = "Perk Shard";

    public string ID { get; } = id;

    /// <summary>The perk that the player gets for the shards, as an ID and as an item for the inventory.</summary>
    public string PerkId { get; } = perkId;
    public Ware Perk { get; } = perk;
    public string ShardName { get; init; } = "";
    public Sprite? Icon { get; init; }

    /// <summary>How many shards the perk costs.</summary>
    public int RequiredCount => Data.ShardCount;

    private PowerUpData Data => PowerUpsConfig.Instance.GetPowerUpData(PerkId);

    public string GetTag() => StaticTag;

    /// <summary>Whether the player still needs shards for the perk.</summary>
    /// <param name="multiWare">Says which ware this shard is. The amount in it isn't the player's, and is ignored.</param>
    public bool IsAvailable(PlayerProfile player, MultiWare multiWare)
    {
        var ownedShards = player.MultiWareInventory.GetMultiWareWithWare(multiWare.Ware).Amount;
        return player.ChallengeLevel >= Data.MinLevel && !player.Inventory.HasWare(Perk) && ownedShards < RequiredCount;
    }
}
