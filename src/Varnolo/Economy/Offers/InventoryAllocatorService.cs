using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Offers;

/// <summary>Gives the player single things at once, for nothing and each time anew: for cheats and gifts. What is earned or bought is granted by <see cref="Rewards.RewardGranter"/>.</summary>
public interface IInventoryAllocatorService : IService
{
    void AwardLives(int amount);
    void AwardInfiniteLives(int minutes);
    void AwardCurrency(string currencyName, int amount);

    /// <summary>A boost that nobody knows becomes one that the player has unlocked.</summary>
    void AwardPowerup(string boosterName, int amount);
    void AwardCustomization(string customizationName);
}

/// <inheritdoc cref="IInventoryAllocatorService"/>
public sealed partial class InventoryAllocatorService() : BaseService(autoInitialize: false), IInventoryAllocatorService
{
    private const string FirstBoost = "boost_incinerate";

    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial ILives Lives { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }

    private PlayerProfile _playerProfile = null!;

    public void AwardLives(int amount) => Lives.ForceAdd(amount);

    public void AwardInfiniteLives(int minutes) => Lives.ActivateInfiniteFor(TimeSpan.FromMinutes(minutes));

    public void AwardCurrency(string currencyName, int amount) => Wallet.AddAmount(WalletConst.ConvertToWalletConst(currencyName), amount);

    public void AwardPowerup(string boosterName, int amount)
    {
        _playerProfile.AddMultiWare((FindBoost(boosterName) ?? FindBoost(DrawBoost()))!.OfAmount(amount));
        SaveGame.ScheduleSave();
    }

    public void AwardCustomization(string customizationName)
    {
        if (Assets.Resource?.GetStageasset<Ware>(customizationName) is not { } ware) return;
        _playerProfile.Inventory.AddWare(ware);
        SaveGame.ScheduleSave();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Assets.Initialize(), PowerUps.Initialize());
        _playerProfile = await PlayerProfileLoader.Initialize();
    }

    private Ware? FindBoost(string name) => Assets.Resource?.GetStageasset<Ware>($"{name}_item");

    private string DrawBoost()
    {
        string[] unlocked = [.. PowerUps.PowerUps.Where(boost => boost.MinLevel <= SaveGame.NextLevel && boost.UsesPerLevel == 0).Select(static boost => boost.Id)];
        return unlocked.Length == 0 ? FirstBoost : unlocked[Random.Range(0, unlocked.Length)];
    }
}
