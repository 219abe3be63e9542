using Varnolo.Core.Services;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Sound;

namespace Varnolo.Economy.Payments;

/// <summary>The outcome of a purchase for the buyer.</summary>
/// <param name="IsComplete">
/// Whether the purchase has been paid for, granted and saved. If the payment arrives after a timeout, the items are still granted without notifying the buyer.
/// </param>
/// <param name="FailureReason">One of <see cref="PaymentResultType"/>, or why the items couldn't be granted. Callers don't need to notify the player.</param>
/// <param name="Rewards">What was granted, with flags for what is new to the player.</param>
public sealed record PurchaseResult(bool IsComplete, string FailureReason, RewardData Rewards);

/// <summary>
/// The only way to sell something: <c>if ((await purchases.Buy(WalletPaymentData.Gems(30), rewards)).IsComplete) …</c> If the purchase is complete, the
/// player has received the items exactly once, so the caller mustn't grant them.
/// </summary>
public sealed partial class PurchaseFlow() : BaseService(autoInitialize: true)
{
    private readonly Noise _coinSound = new(UiSounds.Coin, Noise.SlightVariation);

    [Injected] private partial PaymentManager PaymentManager { get; }
    [Injected] private partial IIAPService IAPService { get; }
    [Injected] private partial PurchaseReports Reports { get; }

    /// <summary>Whether anything can be bought with money. If not, screens hide the offers that cost money.</summary>
    public bool SellsForMoney => IAPService.IsOpen;

    public Task<PurchaseResult> Buy(IPaymentData payment, params IReadOnlyList<RewardItem> rewards) => Buy(payment, new RewardData([.. rewards]));

    /// <param name="granted">
    /// Called before the purchase is saved. Its changes are saved together with the purchase, so a crash loses both or neither.
    /// </param>
    public async Task<PurchaseResult> Buy(IPaymentData payment, RewardData rewards, Action? granted = null)
    {
        await Initialize();
        var refusal = await RefuseIfImpossible(payment);
        if (refusal != null) return new PurchaseResult(IsComplete: false, refusal, rewards);
        if (payment is StagixIAPPaymentData storePayment) Reports.ReportStarted(storePayment);
        var result = await Pay(payment, rewards, granted);
        if (result.IsComplete) _coinSound.Play();
        return result;
    }

    /// <summary>Describes a payment for one of the store's products.</summary>
    /// <param name="productType">One of <see cref="ProductType"/>.</param>
    /// <param name="productSubType">The offer or its variant.</param>
    /// <param name="source">Where in the game the player buys it, for reports.</param>
    public StagixIAPPaymentData ForMoney(string productId, string productType, string productSubType, string source) =>
        IAPService.CreatePayment(productId, productType, productSubType, source);

    protected override Task OnInitialize() => PaymentManager.Initialize();

    /// <summary>Refuses a purchase that can't begin now, and tells the player why. Returns the reason, or null if the purchase can begin.</summary>
    private async Task<string?> RefuseIfImpossible(IPaymentData payment)
    {
        // For payments from the wallet, only ignore a second tap on the same button.
        if (payment is WalletPaymentData) return PaymentManager.IsPaymentInProgress(payment) ? PaymentResultType.ExistingPurchasePending : null;
        if (!await PaymentManager.TryConnect()) return PaymentResultType.PurchasingUnavailable;
        // The store may have become unavailable while the offer was on screen.
        if (!SellsForMoney)
        {
            PaymentManager.ShowPaymentFailed();
            return PaymentResultType.PurchasingUnavailable;
        }
        if (PaymentManager.IsPaymentInProgress(payment))
        {
            PaymentManager.ShowPaymentDelayed();
            return PaymentResultType.ExistingPurchasePending;
        }
        return null;
    }

    /// <summary>Takes the payment and waits until the purchase has ended. If a payment in the store takes too long, returns before that.</summary>
    private async Task<PurchaseResult> Pay(IPaymentData payment, RewardData rewards, Action? granted)
    {
        var purchase = new Transaction(Guid.NewGuid().ToString(), payment, rewards);
        var transactions = PaymentManager.TransactionModule;
        transactions.Granted += OnGranted;
        var result = await PaymentManager.Pay(purchase);
        transactions.Granted -= OnGranted;
        return result;

        void OnGranted(Transaction grantedPurchase)
        {
            if (grantedPurchase == purchase) granted?.Invoke();
        }
    }
}
