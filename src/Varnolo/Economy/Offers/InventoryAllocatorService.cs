/*
 * Turns each request into a single reward item and gives it to the player at once through the
 * pending rewards. The award methods only choose the item's type, ID and amount, and all end in
 * the same private helper. Await initialization first, because checking cosmetics needs the loaded
 * assets and replacing unknown boosts needs the chest unpacker.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Rewards;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Offers;

/// <summary>Grants single items immediately, for free and any number of times. Used for cheats and gifts.</summary>
public interface IInventoryAllocatorService : IService
{
    void AwardLives(int amount);
    /// <summary>
    /// The minutes become the reward item's amount.
    /// </summary>
    void AwardInfiniteLives(int minutes);
    void AwardCurrency(string currencyName, int amount);

    /// <summary>Grants a boost. An unknown one is replaced by one that the player has unlocked.</summary>
    void AwardPowerup(string boosterName, int amount);
    /// <summary>
    /// Grants one cosmetic, or nothing, without an error, if no ware has this name or the assets
    /// aren't loaded.
    /// </summary>
    void AwardCustomization(string customizationName);
}

/// <inheritdoc cref="IInventoryAllocatorService"/>
internal sealed partial class InventoryAllocatorService() : BaseService(autoInitialize: false), IInventoryAllocatorService
{
    private const string FallbackBoost = "boost_incinerate";

    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }

    public void AwardLives(int amount) => Give(RewardItemType.Lives, RewardItemType.Lives, amount);

    public void AwardInfiniteLives(int minutes) => Give(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, minutes);

    // This type also works for coins, because the ID determines the currency.
    public void AwardCurrency(string currencyName, int amount) => Give(RewardItemType.Gem, WalletConst.ConvertToWalletConst(currencyName), amount);

    public void AwardPowerup(string boosterName, int amount)
    {
        // The second lookup must succeed, so drawn IDs and the fallback have to be names that
        // BoostKind knows.
        var boost = BoostKind.Find(boosterName) ?? BoostKind.Find(DrawBoost())!;
        Give(RewardItemType.Boost, boost.WareId, amount);
    }

    public void AwardCustomization(string customizationName)
    {
        if (Assets.Resource?.GetStageasset<Ware>(customizationName) != null) Give(RewardItemType.Cosmetic, customizationName, 1);
    }

    protected override Task OnInitialize() => Task.WhenAll(Assets.Initialize(), Unpacker.Initialize(), PendingRewards.Initialize());

    /// <summary>
    /// With no key, nothing is held for settling later, unlike the gems for a level.
    /// </summary>
    private void Give(string type, string id, int amount) => PendingRewards.Give(key: null, new RewardItem(type, id, amount, "common"));

    /// <summary>
    /// A null or empty list leads to the fallback, so the draw has at least one entry.
    /// </summary>
    private string DrawBoost() => Unpacker.AvailableBoosts is { Length: > 0 } available ? available[Random.Range(0, available.Length)] : FallbackBoost;
}
