using Varnolo.Core.Services;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Offers;

/// <summary>What stands behind the popup that sells the hammer for the piggy bank.</summary>
public sealed class PiggyBankService() : BaseService(autoInitialize: false)
{
    private PiggyBankManager _piggyBankManager = null!;
    private IIAPService _stagixIAPService = null!;
    private EconomyReports _reports = null!;
    private ITrackingManager _trackingManager = null!;

    public int GetCurrentAmount() => _piggyBankManager.CurrentAmount;

    public int GetMaxAmount() => _piggyBankManager.MaxAmount;

    public bool IsPiggyBankFull() => _piggyBankManager.IsFull;

    /// <summary>Empty while nothing can be bought.</summary>
    public string GetBreakPrice() => _stagixIAPService.StagixPurchasingInitialized ? _stagixIAPService.GetLocalizedPriceString(_piggyBankManager.ProductId) : "";

    /// <summary>Call it whenever the offer is shown.</summary>
    public void OnDisplay() => _trackingManager.LogOfferShown(
        "piggy_bank_offer", "saga_map", $"{_piggyBankManager.MinLevel}", "IAP", _piggyBankManager.ProductId, WalletConst.GemID, _piggyBankManager.ProductId, forcedOffer: false);

    /// <summary>Answers the gems that the player has got out of the bank; 0 when nothing came of it.</summary>
    public async Task<int> Buy()
    {
        var purchase = await _piggyBankManager.BuyBreak();
        if (!purchase.IsComplete) return 0;
        var gems = purchase.Rewards.RewardItems.Sum(static reward => reward.Amount);
        _trackingManager.LogPurchases("PiggyBankPopupDisplay", "IAP", "saga_map", "from piggy bank config");
        _reports.GemsEarned(EconomyTrackingConstants.IapPiggyBank, gems);
        return gems;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _piggyBankManager);
        dependencyResolver.Inject(out _stagixIAPService);
        dependencyResolver.Inject(out _reports);
        dependencyResolver.Inject(out _trackingManager);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
