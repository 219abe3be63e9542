using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Offers;

/// <summary>What stands behind a popup that sells one kind of thing: for gems, for money, or for an advert.</summary>
/// <param name="advert">Where its adverts run.</param>
public abstract class InventoryPurchaseService(string advert) : BaseService(autoInitialize: true)
{
    private PurchaseFlow _purchases = null!;
    private RewardGranter _granter = null!;
    private IIAPService _stagixIAPService = null!;
    private AdManager _ads = null!;
    private EconomyReports _reports = null!;

    protected PurchaseFlow Purchases => _purchases;

    protected EconomyReports Reports => _reports;

    public string GetLocalizedPricing(string productId) => _stagixIAPService.GetLocalizedPriceString(productId);

    /// <summary>The price to strike out; empty where there is none.</summary>
    public string GetOldPrice(InventoryPurchase option) => option is { PurchaseType: InventoryPurchase.ForMoney, CurrencyStrikeoutValue: > 0 }
        ? _stagixIAPService.GetIncreasedPriceFor(option.PurchaseSKU, (decimal)option.CurrencyValue, (decimal)option.CurrencyStrikeoutValue) : "";

    /// <summary>Whether the option can be offered: some need a store, others an advert.</summary>
    public bool IsAvailable(InventoryPurchase option) => option.PurchaseType switch
    {
        InventoryPurchase.ForAd => _ads.CanShow(advert),
        InventoryPurchase.ForMoney => _purchases.SellsForMoney,
        _ => true,
    };

    /// <summary>Takes the price, whatever it is. It answers true when the player has the things.</summary>
    public async Task<bool> Take(InventoryPurchase option)
    {
        var reward = GetReward(option);
        switch (option.PurchaseType)
        {
            case InventoryPurchase.ForAd:
                if (await _ads.Show(advert) != AdOutcome.Completed) return false;
                reward.Rarity = "ad";
                await _granter.GrantNow(reward);
                break;
            case InventoryPurchase.ForGems:
                if (!(await _purchases.Buy(WalletPaymentData.Gems(option.GemsValue), reward)).IsComplete) return false;
                break;
            default:
                if (!(await _purchases.Buy(GetPayment(option), reward)).IsComplete) return false;
                break;
        }
        OnTaken(option);
        return true;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _purchases);
        dependencyResolver.Inject(out _granter);
        dependencyResolver.Inject(out _stagixIAPService);
        dependencyResolver.Inject(out _ads);
        dependencyResolver.Inject(out _reports);
    }

    protected abstract RewardItem GetReward(InventoryPurchase option);

    protected abstract StagixIAPPaymentData GetPayment(InventoryPurchase option);

    /// <summary>The player has the things.</summary>
    protected abstract void OnTaken(InventoryPurchase option);

    protected StagixIAPPaymentData ForMoney(InventoryPurchase option, string productType, string productSubType, string source) =>
        _purchases.ForMoney(option.PurchaseSKU, productType, productSubType, source);

    protected override Task OnInitialize() => _purchases.Initialize();
}

/// <summary>Sells gems.</summary>
public sealed class GemsPurchaseService() : InventoryPurchaseService(AdManager.PlacementIDs.RewardedGems)
{
    private const string Variant = "gem_purchase_default", Source = "gem_purchase_popup";

    /// <summary>Buys a pack from the store's shelves. It answers true when the player has the gems.</summary>
    public async Task<bool> Buy(StoreJewelOfferConfig pack)
    {
        var gems = new RewardItem(RewardItemType.Gem, WalletConst.GemID, Math.Max(0, pack.JewelReward), "common");
        if (!(await Purchases.Buy(Purchases.ForMoney(pack.StoreCode, ProductType.GemBundle, Variant, Source), gems)).IsComplete) return false;
        Reports.GemsEarned(EconomyTrackingConstants.IapPrefix + Source, gems.Amount);
        return true;
    }

    protected override RewardItem GetReward(InventoryPurchase option) => new(RewardItemType.Gem, WalletConst.GemID, option.InventoryAmount, "common");

    protected override StagixIAPPaymentData GetPayment(InventoryPurchase option) => ForMoney(option, ProductType.GemBundle, Variant, Source);

    protected override void OnTaken(InventoryPurchase option) => Reports.GemsEarned(EconomyTrackingConstants.IapGemBundle, option.InventoryAmount);
}
