using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Offers;

/// <summary>Sells lives to players who have none left.</summary>
public sealed partial class OutOfLivesService() : InventoryPurchaseService(AdManager.PlacementIDs.RewardedLives)
{
    private const string Source = "outoflives_offer_popup";

    /// <summary>Raised when the player has received a pack, however they paid.</summary>
    public event Action? OnAddLives;

    /// <summary>Reports that the packs are shown. Call this whenever the popup opens.</summary>
    public void ReportShown(IEnumerable<InventoryPurchase> packs, string accessPoint)
    {
        // Every pack is reported with the same text, whatever its number of lives.
        foreach (var pack in packs) ReportShown(pack, "out_of_lives_offer", accessPoint, rewards: "Hearts TBD");
    }

    protected override RewardItem GetReward(InventoryPurchase option) =>
        new(RewardItemType.Lives, id: RewardItemType.Lives, option.InventoryAmount, rarity: "uncommon");

    protected override StagixIAPPaymentData GetPayment(InventoryPurchase option) =>
        ForMoney(option, ProductType.OutOfLivesPack, productSubType: "IAP", Source);

    protected override void OnTaken(InventoryPurchase option)
    {
        if (option.PurchaseType == InventoryPurchase.ForGems) Reports.GemsSpent(EconomyTrackingConstants.GameLives, option.GemsValue);
        TrackingManager.LogEarnings(Source, rewardClass: option.PurchaseType, classAdditional: option.InventoryType, rewardType: "InventoryPurchaseConfig");
        OnAddLives?.Invoke();
    }
}
