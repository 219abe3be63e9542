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

/// <summary>The kinds of chests for sale, whose purchases are reported differently.</summary>
public enum ChestOfferKind { Cosmetics, Powerups, Bundle }

/// <summary>A chest for sale.</summary>
/// <param name="Chest"><see cref="Chest.None"/> if the table names an unknown chest, which can't be bought.</param>
public sealed record ChestOffer(ChestOfferKind Kind, Chest Chest, IPaymentData Payment)
{
    /// <summary>The text above the chest.</summary>
    public string Message { get; init; } = "";

    /// <summary>Whether the chest is cheaper than usual.</summary>
    public bool IsSale { get; init; }
}

/// <summary>Sells the chests that the store has for this player today. Players own the contents once they've paid, before the chest opens on screen.</summary>
public sealed partial class StoreChests(TimeProvider? clock = null) : BaseService(autoInitialize: true)
{
    private const string AdChestType = "adchest", PowerupChestName = "powerup";

    [Injected] private partial IStoreConfigProvider StoreConfig { get; }
    [Injected] private partial IInventoryPurchaseConfigProvider PurchaseOptions { get; }
    [Injected] private partial IChestConfigProvider Chests { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }
    [Injected] private partial PaymentManager PaymentManager { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial AdCounterService AdCounterService { get; }
    [Injected] private partial EconomyReports Reports { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    /// <summary>Whether the store sells chests of cosmetics to this player.</summary>
    public bool IsCosmeticChestAvailable => Store.GetCosmeticChests(Level).Length > 0;

    /// <summary>Whether the store scrolls to the chests of cosmetics when it next opens.</summary>
    public bool IsCosmeticChestWanted { get; set; }

    private StoreConfigState Store => StoreConfig.GetStoreData();

    private int Level => SaveGame.NextLevel;

    /// <summary>The chest that can be opened with an advert, or null if there is none at the player's level.</summary>
    public Chest? GetAdChest() => Store.AdBox.IsEnabledForLevel(Level) ? Find(AdChestType) : null;

    public ChestOffer? GetPowerupChest()
    {
        var offer = Store.PowerupBox;
        var chest = Chests.GetChest(PowerupChestName);
        if (!offer.IsEnabledForLevel(Level) || chest == Chest.None || !Unpacker.HasBoostsFor(chest)) return null;
        var price = new WalletPaymentData(WalletConst.ConvertToWalletConst(offer.Currency), offer.Price);
        return new ChestOffer(ChestOfferKind.Powerups, chest, price);
    }

    public ChestOffer[] GetCosmeticChests() =>
    [
        .. from offer in Store.GetCosmeticChests(Level)
           select new ChestOffer(ChestOfferKind.Cosmetics, Chests.GetChest(offer.ChestName), WalletPaymentData.Coins(offer.CoinPrice)),
    ];

    /// <summary>Reports that the chests of cosmetics are shown. Call this whenever they come into view.</summary>
    public void ReportCosmeticChests()
    {
        foreach (var offer in Store.GetCosmeticChests(Level))
        {
            TrackingManager.LogOfferShown(new()
            {
                Name = "cosmetic_chest_offer",
                AccessPoint = "store",
                UnlockCondition = $"{offer.MinimumLevel}",
                Currency = WalletConst.CoinID,
                PricePoint = $"{offer.CoinPrice}",
                Rewards = "Cosmetic_Chest_Rewards",
                ProductId = "",
            });
        }
    }

    /// <summary>Returns today's chest, or null if there is none or the store is unavailable.</summary>
    public ChestOffer? GetBundleOfTheDay()
    {
        var now = (clock ?? GameClock.Instance).GetUtcNow().UtcDateTime;
        return GetBundle(Store.GetBundleOfTheDay(now), ProductType.BundleOffer, "default", "bundle_offer_display");
    }

    /// <summary>The chest next to the packs of gems.</summary>
    public ChestOffer? GetGemBundle() => GetBundle(PurchaseOptions.Data.Bundle, ProductType.GemBundle, "gem_bundle_default", "gem_bundle_popup");

    /// <summary>Buys the chest and returns whether the player has received it.</summary>
    /// <param name="opener">Where the chest is on screen.</param>
    public async Task<bool> Buy(ChestOffer offer, GachaBoxOpener? opener = null)
    {
        if (offer.Chest == Chest.None) return false;
        var purchase = await Purchases.Buy(offer.Payment, [.. Unpacker.DrawBoughtRewards(offer.Chest)]);
        if (!purchase.IsComplete) return false;
        Report(offer, purchase.Rewards);
        GachaManager.OpenChestFromRewardData(purchase.Rewards, offer.Chest, opener);
        return true;
    }

    /// <summary>Shows an advert, opens the chest and starts the cooldown for the next one.</summary>
    public async Task<AdOutcome> OpenForAdvert(Chest chest, GachaBoxOpener? opener = null)
    {
        if (AdCounterService.IsOnCooldown || !await PaymentManager.TryConnect()) return AdOutcome.NoneAvailable;
        var outcome = await Ads.Show(AdManager.PlacementIDs.RewardedAdChestClaims);
        if (outcome != AdOutcome.Completed) return outcome;
        GachaManager.OpenChest(chest, opener);
        AdCounterService.Start(Store.AdBox.RegenerateTimeInSeconds);
        return outcome;
    }

    protected override Task OnInitialize() =>
        Task.WhenAll(StoreConfig.Initialize(), PurchaseOptions.Initialize(), GachaManager.Initialize(), Purchases.Initialize(), AdCounterService.Initialize());

    /// <summary>Returns a chest of this type for the player's level, or null if there is none.</summary>
    private Chest? Find(string type)
    {
        var chest = GachaManager.GetChest(type, Level);
        return chest == Chest.None ? null : chest;
    }

    private ChestOffer? GetBundle(BundleConfig? bundle, string productType, string productSubType, string source)
    {
        if (bundle == null || !Purchases.SellsForMoney) return null;
        var chest = Find(bundle.ChestType);
        if (chest == null) return null;
        return new ChestOffer(ChestOfferKind.Bundle, chest, Purchases.ForMoney(bundle.StoreCode, productType, productSubType, source))
        {
            Message = bundle.OfferMessage,
            IsSale = bundle.IncludeSaleBanner,
        };
    }

    private void Report(ChestOffer offer, RewardData rewards)
    {
        switch (offer.Kind)
        {
            case ChestOfferKind.Cosmetics:
                ReportCosmetics(offer.Payment, rewards);
                break;
            case ChestOfferKind.Powerups:
                ReportPowerups(offer.Payment, offer.Chest);
                break;
            case ChestOfferKind.Bundle when offer.Payment is StagixIAPPaymentData { IAPData: { } product }:
                ReportBundle(product.Source, rewards);
                break;
        }
    }

    private void ReportCosmetics(IPaymentData price, RewardData rewards)
    {
        Reports.CoinsSpent(EconomyTrackingConstants.ChestCosmetics, price.Amount);
        // Players get gems for cosmetics that they already own.
        foreach (var duplicate in rewards.RewardItems.Where(static reward => reward.IsOwnedCosmetic))
        {
            var gems = Cosmetics.Data.GetGemConversion(duplicate.Id);
            if (gems > 0) Reports.GemsEarned(EconomyTrackingConstants.ChestCosmetics, gems);
        }
    }

    private void ReportPowerups(IPaymentData price, Chest chest)
    {
        // First report the payment, and then the chest that the player got for it. The texts identify this offer in the reports.
        TrackingManager.LogPurchases(
            source: "ChestOfferDisplay",
            rewardClass: price.Id,
            classAdditional: "from buying chest beside ads chest in the shop",
            rewardType: "from Store config in powerupBox");
        TrackingManager.LogEarnings(source: "power up chest at store", rewardClass: price.Id, classAdditional: chest.Name, rewardType: "PowerupOfferState");
    }

    private void ReportBundle(string source, RewardData rewards)
    {
        foreach (var gems in rewards.RewardItems.Where(static reward => reward.RewardItemType == RewardItemType.Gem))
            Reports.GemsEarned(EconomyTrackingConstants.IapPrefix + source, gems.Amount);
    }
}
