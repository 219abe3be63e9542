using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.SaveGame;

/// <summary>Updates a loaded profile that contains data of earlier versions. Can be run repeatedly.</summary>
internal static class MigratorManager
{
    public static void MigratePersistence(PlayerProfile profile, IWalletDataProvider wallet)
    {
        // Only once for each player: the older board still supports these boosts, so keep those that the player gets later.
        if (!profile.HasMigrationTag(RewardGiver1.Tag)) ProfileMigrator0605.Migrate(profile);
        RewardGiver1.Migrate(profile, wallet);
    }
}

/// <summary>Copies the gems and coins that earlier versions stored in the profile to the wallet. Those that the wallet has ever had stay unchanged.</summary>
internal static class WalletMigrator
{
    public static void AddCurrencies(PlayerProfile profile, IWalletDataProvider wallet)
    {
        foreach (var (id, amount) in new[] { (WalletConst.GemID, profile.Jewels), (WalletConst.CoinID, profile.Coins) })
        {
            if (wallet.HasWalletItem(id)) continue;
            Log.Info($"[PaymentWallet] {id} not found in new wallet, porting value of: {amount}");
            wallet.AddAmountDeferred(id, (int)Math.Clamp(amount, 0, int.MaxValue));
        }
    }
}

/// <summary>Removes powerups and stones that only earlier versions of the game gave to players.</summary>
internal static class ProfileMigrator0605
{
    private static readonly string[]
        PowerUps = ["boost_vacuum", "boost_bomb"],
        Stones = ["Anti Back One", "Anti Bomb", "Anti Incinerate", "Anti Swap", "Anti Vacuum"],
        Shards = ["Anti Back One Shard", "Anti Bomb Shard", "Anti Incinerate Shard", "Anti Swap Shard", "Anti Vacuum Shard"];

    public static void Migrate(PlayerProfile profile)
    {
        RemoveFromInventory(profile);
        RemoveFromLoadout(profile);
    }

    private static void RemoveFromInventory(PlayerProfile profile)
    {
        foreach (var item in profile.MultiWareInventory.MultiItems.ToArray())
        {
            if (item.Ware is not { } ware) continue;
            if (ware.GetContent<Powerup>()?.ID is { } powerup && PowerUps.Contains(powerup)) profile.RemoveUnlockedPowerUp(powerup);
            else if (!Stones.Contains(ware.Name) && !Shards.Contains(ware.Name)) continue;
            profile.MultiWareInventory.RemoveMultiWare(item, removeIfEmpty: true);
        }
    }

    private static void RemoveFromLoadout(PlayerProfile profile)
    {
        for (var i = 0; i < profile.Loadout.Boosts.Count; i++)
            if (profile.Loadout.Boosts[i] is { } boost && PowerUps.Contains(boost.ID)) profile.Loadout.EquipBoost(powerup: null, i);
        profile.Loadout.Balls.RemoveAll(static ball => ball != null && Stones.Contains(ball.ID));
    }
}

/// <summary>Gives returning players some gems, once.</summary>
internal static class RewardGiver1
{
    public const string Tag = "gemGiver1";
    public const int RewardAmount = 500;

    private const int MinSessions = 2;

    /// <summary>
    /// Adds the gems to the wallet if the player has played before. Marks the gift as given in any case, so that new players don't get
    /// it later. The gems can't be added to the profile, because those are ignored once the player has a wallet.
    /// </summary>
    public static void Migrate(PlayerProfile profile, IWalletDataProvider wallet)
    {
        if (profile.HasMigrationTag(Tag)) return;
        profile.AddMigrationTag(Tag);
        if (profile.TotalSessionCount >= MinSessions) wallet.AddAmountDeferred(WalletConst.GemID, RewardAmount);
    }
}
