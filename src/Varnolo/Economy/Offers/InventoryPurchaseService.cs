using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Offers;

/// <summary>The logic of a popup that sells one type of item: for gems, for money, or for an advert.</summary>
/// <param name="placement">Where its adverts are shown: one of <see cref="AdManager.PlacementIDs"/>.</param>
public abstract partial class InventoryPurchaseService(string placement) : BaseService(autoInitialize: true)
{
    [Injected] protected partial PurchaseFlow Purchases { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial IIAPService IAPService { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] protected partial EconomyReports Reports { get; }
    [Injected] protected partial ITrackingManager TrackingManager { get; }

    public string GetLocalizedPricing(string productId) => IAPService.GetLocalizedPriceString(productId);

    /// <summary>The struck-out price. Empty if there is none.</summary>
    public string GetOldPrice(InventoryPurchase option)
    {
        if (option.PurchaseType != InventoryPurchase.ForMoney || option.CurrencyStrikeoutValue <= 0) return "";
        return IAPService.GetIncreasedPriceFor(option.PurchaseSKU, (decimal)option.CurrencyValue, (decimal)option.CurrencyStrikeoutValue);
    }

    /// <summary>Whether the option can be offered now. Payment in money needs the store, and payment by advert needs an available advert.</summary>
    public bool IsAvailable(InventoryPurchase option) => option.PurchaseType switch
    {
        InventoryPurchase.ForAd => Ads.CanShow(placement),
        InventoryPurchase.ForMoney => Purchases.SellsForMoney,
        _ => true,
    };

    /// <summary>Whether the option is paid for with an advert, but the player has to wait before watching another one.</summary>
    public bool IsOnCooldown(InventoryPurchase option) => option.PurchaseType == InventoryPurchase.ForAd && AdvertPause > TimeSpan.Zero;

    /// <summary>How long the player has to wait for the next advert.</summary>
    public TimeSpan AdvertPause => Ads.GetPause(placement);

    /// <summary>Charges the player for the option. Returns true once the player has the items.</summary>
    public async Task<bool> Take(InventoryPurchase option)
    {
        var reward = GetReward(option);
        var isTaken = option.PurchaseType switch
        {
            InventoryPurchase.ForAd => await TakeForAdvert(reward),
            InventoryPurchase.ForGems => await Buy(WalletPaymentData.Gems(option.GemsValue), reward),
            _ => await Buy(GetPayment(option), reward),
        };
        if (isTaken) OnTaken(option);
        return isTaken;
    }

    protected abstract RewardItem GetReward(InventoryPurchase option);

    protected abstract StagixIAPPaymentData GetPayment(InventoryPurchase option);

    /// <summary>Called once the player has the items.</summary>
    protected abstract void OnTaken(InventoryPurchase option);

    protected StagixIAPPaymentData ForMoney(InventoryPurchase option, string productType, string productSubType, string source) =>
        Purchases.ForMoney(option.PurchaseSKU, productType, productSubType, source);

    /// <summary>Reports that the popup shows this option.</summary>
    /// <param name="popup">The popup's name in reports.</param>
    /// <param name="accessPoint">Where the player opened the popup.</param>
    /// <param name="rewards">What the player would get, as reports call it.</param>
    protected void ReportShown(InventoryPurchase option, string popup, string accessPoint, string rewards) => TrackingManager.LogOfferShown(new()
    {
        Name = popup,
        AccessPoint = accessPoint,
        UnlockCondition = "none",
        // How the player pays: "ad", "gems" or "currency".
        Currency = option.PurchaseType,
        // The product's ID ends with its price.
        PricePoint = option.PurchaseSKU,
        Rewards = rewards,
        ProductId = option.PurchaseSKU,
    });

    protected override Task OnInitialize() => Purchases.Initialize();

    private async Task<bool> TakeForAdvert(RewardItem reward)
    {
        if (await Ads.Show(placement) != AdOutcome.Completed) return false;
        // Rewards for adverts have this instead of a rarity.
        reward.Rarity = "ad";
        PendingRewards.Give(key: null, reward);
        return true;
    }

    private async Task<bool> Buy(IPaymentData payment, RewardItem reward)
    {
        var purchase = await Purchases.Buy(payment, reward);
        return purchase.IsComplete;
    }
}

/// <summary>Sells gems.</summary>
public sealed class GemsPurchaseService() : InventoryPurchaseService(AdManager.PlacementIDs.RewardedGems)
{
    private const string Variant = "gem_purchase_default", Source = "gem_purchase_popup";

    /// <summary>Buys a pack of gems from the store. Returns true once the player has them.</summary>
    public async Task<bool> Buy(StoreJewelOfferConfig pack)
    {
        var gems = new RewardItem(RewardItemType.Gem, WalletConst.GemID, Math.Max(0, pack.JewelReward), "common");
        var purchase = await Purchases.Buy(Purchases.ForMoney(pack.StoreCode, ProductType.GemBundle, Variant, Source), gems);
        if (!purchase.IsComplete) return false;
        Reports.GemsEarned(EconomyTrackingConstants.IapPrefix + Source, gems.Amount);
        return true;
    }

    protected override RewardItem GetReward(InventoryPurchase option) => new(RewardItemType.Gem, WalletConst.GemID, option.InventoryAmount, "common");

    protected override StagixIAPPaymentData GetPayment(InventoryPurchase option) => ForMoney(option, ProductType.GemBundle, Variant, Source);

    protected override void OnTaken(InventoryPurchase option) => Reports.GemsEarned(EconomyTrackingConstants.IapGemBundle, option.InventoryAmount);
}
