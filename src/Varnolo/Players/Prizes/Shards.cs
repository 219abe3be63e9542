using Stagix;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Players.Prizes;

/// <summary>A part of a stone. Players who collect enough parts get the stone, which some names call a ball.</summary>
public sealed class StoneShard(string shardName, Ware ballWare) : Stagelet, Ware.Content, Prize.MultiWareProviderAvailability
{
    public string ShardName { get; } = shardName;
    public Ware BallWare { get; } = ballWare;
    public Sprite? Icon { get; init; }
    public int MinLevel { get; init; }
    public int TotalShards { get; init; }
    public CurrencyAmount CombinePrice { get; init; }
    public CurrencyAmount ShardValue { get; init; }

    public string GetTag() => "Shard";

    public bool IsAvailable(PlayerProfile player, MultiWare multiWare)
    {
        var ownedShards = player.MultiWareInventory.GetMultiWareWithWare(multiWare.Ware).Amount;
        return player.ChallengeLevel >= MinLevel && !player.Inventory.HasWare(BallWare) && ownedShards < TotalShards;
    }
}

/// <summary>A part of a perk. The table of powerups defines how many are needed.</summary>
public sealed class PerkShard(string id, Ware perk, string perkId) : Stagelet, Ware.Content, Prize.MultiWareProviderAvailability
{
    public const string StaticTag = "Perk Shard";

    public string ID { get; } = id;
    public string PerkId { get; } = perkId;
    public Ware Perk { get; } = perk;
    public string ShardName { get; init; } = "";
    public Sprite? Icon { get; init; }

    public int RequiredCount => Data.ShardCount;

    private PowerUpData Data => PowerUpsConfig.Instance.GetPowerUpData(PerkId);

    public string GetTag() => StaticTag;

    public bool IsAvailable(PlayerProfile player, MultiWare multiWare)
    {
        var ownedShards = player.MultiWareInventory.GetMultiWareWithWare(multiWare.Ware).Amount;
        return player.ChallengeLevel >= Data.MinLevel && !player.Inventory.HasWare(Perk) && ownedShards < RequiredCount;
    }
}
