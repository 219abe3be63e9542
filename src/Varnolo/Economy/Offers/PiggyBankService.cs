using Varnolo.Core.Services;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Offers;

/// <summary>The logic of the popup that sells the hammer to break the piggy bank.</summary>
public sealed partial class PiggyBankService() : BaseService(autoInitialize: false)
{
    [Injected] private partial PiggyBankManager PiggyBankManager { get; }
    [Injected] private partial IIAPService IAPService { get; }
    [Injected] private partial EconomyReports Reports { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    public int GetCurrentAmount() => PiggyBankManager.CurrentAmount;

    public int GetMaxAmount() => PiggyBankManager.MaxAmount;

    /// <summary>Returns the localised price of the hammer, or an empty string if the store is unavailable.</summary>
    public string GetBreakPrice() => IAPService.IsOpen ? IAPService.GetLocalizedPriceString(PiggyBankManager.ProductId) : "";

    /// <summary>Reports that the offer is shown. Call this whenever the popup opens.</summary>
    public void OnDisplay() => TrackingManager.LogOfferShown(new()
    {
        Name = "piggy_bank_offer",
        AccessPoint = "saga_map",
        UnlockCondition = $"{PiggyBankManager.MinLevel}",
        Currency = "IAP",
        PricePoint = PiggyBankManager.ProductId,
        Rewards = WalletConst.GemID,
        ProductId = PiggyBankManager.ProductId,
    });

    /// <summary>Returns the number of gems that the player got from the bank, or 0 if they didn't buy it.</summary>
    public async Task<int> Buy()
    {
        var purchase = await PiggyBankManager.BuyBreak();
        if (!purchase.IsComplete) return 0;
        var gems = purchase.Rewards.RewardItems.Sum(static reward => reward.Amount);
        TrackingManager.LogPurchases("PiggyBankPopupDisplay", "IAP", "saga_map", "from piggy bank config");
        Reports.GemsEarned(EconomyTrackingConstants.IapPiggyBank, gems);
        return gems;
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
