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
public sealed class InventoryAllocatorService() : BaseService(autoInitialize: false), IInventoryAllocatorService
{
    private const string FirstBoost = "boost_incinerate";

    private IResourceLoadTask<AssetRepository> _assets = null!;
    private PlayerProfileLoader _playerProfileLoader = null!;
    private ISaveGame _saveGame = null!;
    private ILives _lives = null!;
    private IWalletDataProvider _walletDataProvider = null!;
    private IPowerUpsConfigProvider _powerUps = null!;
    private PlayerProfile _playerProfile = null!;

    public void AwardLives(int amount) => _lives.ForceAdd(amount);

    public void AwardInfiniteLives(int minutes) => _lives.ActivateInfiniteFor(TimeSpan.FromMinutes(minutes));

    public void AwardCurrency(string currencyName, int amount) => _walletDataProvider.AddAmount(WalletConst.ConvertToWalletConst(currencyName), amount);

    public void AwardPowerup(string boosterName, int amount)
    {
        _playerProfile.AddMultiWare((FindBoost(boosterName) ?? FindBoost(DrawBoost()))!.OfAmount(amount));
        _saveGame.ScheduleSave();
    }

    public void AwardCustomization(string customizationName)
    {
        if (_assets.Resource?.GetStageasset<Ware>(customizationName) is not { } ware) return;
        _playerProfile.Inventory.AddWare(ware);
        _saveGame.ScheduleSave();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _assets);
        dependencyResolver.Inject(out _playerProfileLoader);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _lives);
        dependencyResolver.Inject(out _walletDataProvider);
        dependencyResolver.Inject(out _powerUps);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_assets.Initialize(), _powerUps.Initialize());
        _playerProfile = await _playerProfileLoader.Initialize();
    }

    private Ware? FindBoost(string name) => _assets.Resource?.GetStageasset<Ware>($"{name}_item");

    private string DrawBoost()
    {
        string[] unlocked = [.. _powerUps.PowerUps.Where(boost => boost.MinLevel <= _saveGame.NextLevel && boost.UsesPerLevel == 0).Select(static boost => boost.Id)];
        return unlocked.Length == 0 ? FirstBoost : unlocked[Random.Range(0, unlocked.Length)];
    }
}
