using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;

namespace Varnolo.Economy.Offers;

/// <summary>Sells boosts. Boosters and power-ups are the same thing. Boosts bought during a match can be used immediately.</summary>
public sealed partial class BoosterPurchaseService() : InventoryPurchaseService(AdManager.PlacementIDs.RewardedOutOfBoostsOffer)
{
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }

    /// <summary>The boost that the player wanted to use when the popup opened, and where they opened it.</summary>
    public (Powerup? Powerup, string AccessPoint) Source { get; private set; } = (null, "");

    public void SetBoosterPurchaseSource(Powerup? powerup, string accessPoint) => Source = (powerup, accessPoint);

    /// <param name="boostName">The name used in matches.</param>
    public void SetBoosterPurchaseSource(string boostName, string accessPoint)
    {
        // Players have the perk in every match, so it isn't for sale.
        if (BoostKind.Find(boostName) is { IsPerk: false } boost)
        {
            Source = (Assets.Resource?.GetComponent<Powerup>(boost.PowerupId), accessPoint);
            return;
        }
        Log.Error($"No power up found for {boostName}");
        Source = (null, accessPoint);
    }

    /// <summary>Reports that the packs are shown. Call this whenever the popup opens.</summary>
    public void ReportShown(IEnumerable<InventoryPurchase> packs)
    {
        foreach (var pack in packs) ReportShown(pack, "out_of_boosters_offer", Source.AccessPoint, rewards: pack.BoostId);
    }

    /// <summary>Adds boosts to the running match on the newer board, which has its own copy of the player's boosts. A negative amount removes them.</summary>
    internal void AddToCurrentMatch(string boostId, int amount)
    {
        if (BoardGameService.VarnoloCoreService is not { } board || !board.TryGetMatchParameters(out var parameters)) return;
        SignalService.Emit(new AddInventorySignal
        {
            SourceView = "BoostBar",
            InventoryItem = GameParameterOperations.ConvertBoostIdToMatchItem(boostId),
            Amount = amount,
            PlayerId = parameters.PlayerId,
        });
    }

    protected override RewardItem GetReward(InventoryPurchase option) =>
        new(RewardItemType.Boost, id: BoostKind.WareIdOf(option.BoostId), option.InventoryAmount, rarity: "uncommon");

    protected override StagixIAPPaymentData GetPayment(InventoryPurchase option) =>
        ForMoney(option, ProductType.BoosterPack, option.BoostId, "booster_pack_popup");

    protected override void OnTaken(InventoryPurchase option)
    {
        AddToCurrentMatch(option.BoostId, option.InventoryAmount);
        var isFree = option.PurchaseType == InventoryPurchase.ForAd;
        if (!isFree) ReportPurchase(option);
    }

    private void ReportPurchase(InventoryPurchase option)
    {
        TrackingManager.LogPurchases(
            source: "BoostPurchasePopup",
            rewardClass: option.PurchaseType,
            classAdditional: Source.AccessPoint,
            // The report names the table, not the boost.
            rewardType: "boost data in inventory purchase config");
        if (option.PurchaseType == InventoryPurchase.ForGems) Reports.GemsSpent(Source.Powerup?.ID ?? "", option.GemsValue);
    }
}
