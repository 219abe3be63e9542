using Varnolo.Debug.Overlay;
using Varnolo.Economy.Offers;
using Varnolo.Players;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Debug.Cheats;

/// <summary>Adds and removes the player's currencies and boosts.</summary>
internal static class Purse
{
    /// <summary>Adds an amount, which may be negative. The balance stays between 0 and <see cref="int.MaxValue"/>.</summary>
    public static void Add(string id, int amount)
    {
        var wallet = GameServices.Find<IWalletDataProvider>()!;
        var before = wallet.GetAmount(id);
        var after = (int)Math.Clamp((long)before + amount, 0, int.MaxValue);
        wallet.AddAmount(id, after - before);
    }

    /// <summary>Removes the full amount, or nothing if the player has less.</summary>
    public static void TakeIfAvailable(string id, int amount)
    {
        if (GameServices.Find<IWalletDataProvider>()!.GetAmount(id) >= amount) Add(id, -amount);
    }

    public static void AddBoosts(int amount)
    {
        foreach (var boost in BoostKind.All.Where(static boost => !boost.IsPerk)) AddBoost(boost, amount);
    }

    /// <summary>Adds boosts of one kind, or removes them if the amount is negative, as far as the player has any.</summary>
    public static void AddBoost(BoostKind boost, int amount)
    {
        if (amount > 0) GameServices.Find<IInventoryAllocatorService>()!.AwardPowerup(boost.PowerupId, amount);
        else RemoveBoost(boost, -amount);
        GameServices.Find<ISaveGame>()!.ScheduleSave();
    }

    private static void RemoveBoost(BoostKind boost, int amount)
    {
        var inventory = GameServices.Find<CharacterManager>()!.Player.MultiWareInventory;
        var owned = inventory.MultiItems.Find(item => item.Ware?.ID == boost.WareId);
        if (owned is { Amount: > 0 }) inventory.RemoveMultiWare(owned with { Amount = Math.Min(owned.Amount, amount) });
    }

    public static void SetLives(int count)
    {
        var lives = GameServices.Find<Lives>()!;
        if (count > lives.Count) lives.ForceAdd(count - lives.Count);
        while (lives.Count > count) lives.Spend();
    }

    public static void SetInfiniteLives(int seconds) => GameServices.Find<Lives>()!.ActivateInfiniteUntil(GameClock.UtcNow.AddSeconds(seconds));
}
