using Varnolo.Core.Services;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;

namespace Varnolo.Economy.Payments;

/// <summary>How a purchase has ended for the buyer.</summary>
/// <param name="IsComplete">Paid, and everything is granted and saved. What is paid much later is granted then, without the buyer.</param>
/// <param name="FailureReason">One of <see cref="PaymentResultType"/>. The player has been told already.</param>
/// <param name="Rewards">What was granted, marked with what is new to the player.</param>
public sealed record PurchaseResult(bool IsComplete, string FailureReason, RewardData Rewards);

/// <summary>
/// The one way to sell something: <c>if ((await purchases.Buy(WalletPaymentData.Gems(30), rewards)).IsComplete) …</c>
/// The buyer grants nothing: when this answers, the player has the things, exactly once.
/// </summary>
public sealed class PurchaseFlow() : BaseService(autoInitialize: true)
{
    private PaymentManager _paymentManager = null!;
    private IIAPService _stagixIAPService = null!;
    private ITrackingManager _trackingManager = null!;

    /// <summary>Whether there are sales for money. Without them screens leave out what only money buys.</summary>
    public bool SellsForMoney => _stagixIAPService.StagixPurchasingInitialized;

    public Task<PurchaseResult> Buy(IPaymentData payment, params IReadOnlyList<RewardItem> rewards) => Buy(payment, new RewardData([.. rewards]));

    public async Task<PurchaseResult> Buy(IPaymentData payment, RewardData rewards)
    {
        await Initialize();
        if (payment is StagixIAPPaymentData inStore)
        {
            if (!await _paymentManager.IsOnline()) return new(false, PaymentResultType.PurchasingUnavailable, rewards);
            if (_paymentManager.IsPaymentInProgress(payment))
            {
                _paymentManager.TellLater();
                return new(false, PaymentResultType.ExistingPurchasePending, rewards);
            }
            LogPurchaseInitiated(inStore);
        }
        // A second tap on the same button is no second purchase.
        else if (_paymentManager.IsPaymentInProgress(payment)) return new(false, PaymentResultType.ExistingPurchasePending, rewards);

        var (uid, result) = (Guid.NewGuid().ToString(), new TaskCompletionSource<PurchaseResult>(TaskCreationOptions.RunContinuationsAsynchronously));
        _paymentManager.TransactionModule.SubscribeToProcessTransaction(uid, (_, transaction) =>
        {
            if (!transaction.IsPending || transaction.FailureReason.Length > 0)
                result.TrySetResult(new(transaction.TransactionState == TransactionState.Complete, transaction.FailureReason, transaction.RewardData));
        });
        _paymentManager.ProcessPayment(uid, payment, rewards, payment is StagixIAPPaymentData ? () => result.TrySetResult(new(false, PaymentResultType.TransactionTimedOut, rewards)) : null);
        return await result.Task;
    }

    /// <summary>A payment of money for a product of the store.</summary>
    /// <param name="productType">One of <see cref="ProductType"/>.</param>
    /// <param name="productSubType">The offer or its variant.</param>
    /// <param name="source">Where the player buys, for reports.</param>
    public StagixIAPPaymentData ForMoney(string productId, string productType, string productSubType, string source) =>
        _stagixIAPService.CreatePayment(productId, productType, productSubType, source);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _paymentManager);
        dependencyResolver.Inject(out _stagixIAPService);
        dependencyResolver.Inject(out _trackingManager);
    }

    protected override Task OnInitialize() => _paymentManager.Initialize();

    private void LogPurchaseInitiated(StagixIAPPaymentData payment)
    {
        if (payment.IAPData is { } data)
            _trackingManager.LogPurchaseInitiated(data.CurrencyCode, (double)data.Price, (double)data.UsdPrice, data.Source, data.ProductId, _stagixIAPService.GetProductName(data.ProductId));
    }
}
