using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Payments;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Offers;

/// <summary>A chest that is for sale.</summary>
/// <param name="Chest"><see cref="Chest.None"/> when the table names one that there is not; nobody can buy that.</param>
public sealed record ChestOffer(Chest Chest, IPaymentData Payment)
{
    /// <summary>What is written above it.</summary>
    public string Message { get; init; } = "";

    /// <summary>It is cheaper than usual.</summary>
    public bool IsSale { get; init; }
}

/// <summary>
/// The chests in the store, for this player and this day. Whichever way one is paid, what is in it is his at once, and
/// then it opens before his eyes.
/// </summary>
public sealed class StoreChests(TimeProvider? clock = null) : BaseService(autoInitialize: true)
{
    private const string AdChestType = "adchest", PowerupChestName = "powerup";

    private IStoreConfigProvider _store = null!;
    private IInventoryPurchaseConfigProvider _purchaseOptions = null!;
    private IChestConfigProvider _chests = null!;
    private ICosmeticItemsConfigProvider _cosmetics = null!;
    private ChestUnpacker _unpacker = null!;
    private GachaManager _gachaManager = null!;
    private PurchaseFlow _purchases = null!;
    private PaymentManager _paymentManager = null!;
    private AdManager _ads = null!;
    private AdCounterService _adCounterService = null!;
    private EconomyReports _reports = null!;
    private ITrackingManager _trackingManager = null!;
    private ISaveGame _saveGame = null!;

    /// <summary>Whether the store has something for who looks for cosmetics.</summary>
    public bool IsCosmeticChestAvailable => Store.GetCosmeticChests(Level).Length > 0;

    /// <summary>Lets the store open at the chests of cosmetics, once.</summary>
    public bool IsCosmeticChestWanted { get; set; }

    private StoreConfigState Store => _store.GetStoreData();

    private int Level => _saveGame.NextLevel;

    /// <summary>The chest that an advert opens; null for who has none yet.</summary>
    public Chest? GetAdChest() => Store.AdBox.IsEnabledForLevel(Level) ? Find(AdChestType) : null;

    public ChestOffer? GetPowerupChest() => Store.PowerupBox is var offer && offer.IsEnabledForLevel(Level) && _chests.GetChest(PowerupChestName) is var chest && chest != Chest.None
        ? new(chest, new WalletPaymentData(WalletConst.ConvertToWalletConst(offer.Currency), offer.Price)) : null;

    public ChestOffer[] GetCosmeticChests() =>
        [.. Store.GetCosmeticChests(Level).Select(offer => new ChestOffer(_chests.GetChest(offer.ChestName), WalletPaymentData.Coins(offer.CoinPrice)))];

    /// <summary>Call it whenever the chests of cosmetics come into view.</summary>
    public void ReportCosmeticChests()
    {
        foreach (var offer in Store.GetCosmeticChests(Level))
            _trackingManager.LogOfferShown("cosmetic_chest_offer", "store", $"{offer.MinimumLevel}", WalletConst.CoinID, $"{offer.CoinPrice}", "Cosmetic_Chest_Rewards", "", forcedOffer: false);
    }

    /// <summary>Null when no chest fits, or while nothing is sold for money.</summary>
    public ChestOffer? GetBundleOfTheDay() => GetBundle(Store.GetBundleOfTheDay((clock ?? TimeProvider.System).GetUtcNow().UtcDateTime), ProductType.BundleOffer, "default", "bundle_offer_display");

    /// <summary>The one beside the packs of gems.</summary>
    public ChestOffer? GetGemBundle() => GetBundle(_purchaseOptions.Data.Bundle, ProductType.GemBundle, "gem_bundle_default", "gem_bundle_popup");

    /// <summary>Answers whether the player has got it.</summary>
    /// <param name="opener">Where the chest stands.</param>
    public async Task<bool> Buy(ChestOffer offer, GachaBoxOpener? opener = null)
    {
        if (offer.Chest == Chest.None) return false;
        var purchase = await _purchases.Buy(offer.Payment, [.. _unpacker.GetChestRewards(offer.Chest)]);
        if (!purchase.IsComplete) return false;
        Report(offer, purchase.Rewards);
        _gachaManager.OpenChestFromRewardData(purchase.Rewards, offer.Chest, opener);
        return true;
    }

    /// <summary>Shows the advert that opens a chest. The next one has to wait.</summary>
    public async Task<AdOutcome> OpenForAdvert(Chest chest, GachaBoxOpener? opener = null)
    {
        if (_adCounterService.IsOnCooldown || !await _paymentManager.IsOnline()) return AdOutcome.NoneAvailable;
        var outcome = await _ads.Show(AdManager.PlacementIDs.RewardedAdChestClaims);
        if (outcome != AdOutcome.Completed) return outcome;
        _gachaManager.OpenBox(chest, opener);
        _adCounterService.Start(Store.AdBox.RegenerateTimeInSeconds);
        return outcome;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _store);
        dependencyResolver.Inject(out _purchaseOptions);
        dependencyResolver.Inject(out _chests);
        dependencyResolver.Inject(out _cosmetics);
        dependencyResolver.Inject(out _unpacker);
        dependencyResolver.Inject(out _gachaManager);
        dependencyResolver.Inject(out _purchases);
        dependencyResolver.Inject(out _paymentManager);
        dependencyResolver.Inject(out _ads);
        dependencyResolver.Inject(out _adCounterService);
        dependencyResolver.Inject(out _reports);
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _saveGame);
    }

    protected override Task OnInitialize() => Task.WhenAll(_store.Initialize(), _purchaseOptions.Initialize(), _gachaManager.Initialize(), _purchases.Initialize(), _adCounterService.Initialize());

    private Chest? Find(string type) => _gachaManager.GetChest(type, Level) is var chest && chest != Chest.None ? chest : null;

    private ChestOffer? GetBundle(BundleConfig? bundle, string productType, string productSubType, string source) =>
        bundle != null && _purchases.SellsForMoney && Find(bundle.ChestType) is { } chest
            ? new(chest, _purchases.ForMoney(bundle.StoreCode, productType, productSubType, source)) { Message = bundle.OfferMessage, IsSale = bundle.IncludeSaleBanner }
            : null;

    private void Report(ChestOffer offer, RewardData rewards)
    {
        switch (offer.Payment)
        {
            case StagixIAPPaymentData { IAPData: { } data }:
                foreach (var gems in rewards.RewardItems.Where(static reward => reward.RewardItemType == RewardItemType.Gem)) _reports.GemsEarned(EconomyTrackingConstants.IapPrefix + data.Source, gems.Amount);
                break;
            case { Id: WalletConst.CoinID } price:
                _reports.CoinsSpent(EconomyTrackingConstants.ChestCosmetics, price.Amount);
                foreach (var owned in rewards.RewardItems.Where(static reward => reward.IsOwnedCosmetic))
                    if (_cosmetics.Data.Cosmetics.Find(item => item.ItemId == owned.Id)?.GemConversion is { } gems) _reports.GemsEarned(EconomyTrackingConstants.ChestCosmetics, gems);
                break;
            case var price:
                _trackingManager.LogPurchases("ChestOfferDisplay", price.Id, "from buying chest beside ads chest in the shop", "from Store config in powerupBox");
                _trackingManager.LogEarnings("power up chest at store", price.Id, offer.Chest.Name, "PowerupOfferState");
                break;
        }
    }
}
