using Varnolo.Core.Services;
using Varnolo.Economy.Payments;

namespace Varnolo.Economy.Store;

/// <summary>
/// What the game knows of the platform's store: prices, and the purchases that were paid or refused there and wait for
/// the game's answer. Buy through <see cref="PurchaseFlow"/>.
/// </summary>
public interface IIAPService : IService
{
    /// <summary>Whether anything is sold for money. While it is off, prices are empty and nothing can be bought.</summary>
    bool StagixPurchasingInitialized { get; }

    event Action<string>? OnPurchaseComplete;

    /// <summary>Told with the product.</summary>
    event Action<string, PurchaseFailureDescription>? OnPurchaseDetailedFailed;

    /// <summary>Paid, and not confirmed yet.</summary>
    IReadOnlyList<StoreOrder> CompletedPurchases { get; }

    /// <summary>Tries to reach the store if it was not there yet.</summary>
    Task<bool> Connect();

    /// <param name="uid">The purchase that the order will belong to.</param>
    void InitiatePurchase(string productId, string uid = "");

    StoreProduct? GetProduct(string productId);

    /// <summary>"--" for what is not sold.</summary>
    string GetLocalizedPriceString(string productId);

    double GetLocalizedPrice(string productId);

    /// <summary>Read from the end of the id, as in "com.brivonne.piggy.1.99"; 0 when there is none.</summary>
    double GetUSDPriceFromProductId(string productId);

    string GetIsoCurrencyCode(string productId);

    string GetProductName(string productId);

    /// <summary>The price to strike out: what the product would cost if it cost as much more as the second value is above the first.</summary>
    string GetIncreasedPriceFor(string productId, decimal lower, decimal higher);

    /// <summary>Tells the store that the player has got what he paid for.</summary>
    void ConfirmPendingPurchase(string productId);

    void ConfirmPendingPurchase(StoreOrder order);

    bool HasCompletedPurchase(string productId);

    bool HasFailedPurchase(string productId, out PurchaseFailureDescription? description);

    void RemoveFailedPurchase(string productId);

    /// <summary>A payment of money with all that is known of it.</summary>
    /// <param name="productType">One of <see cref="ProductType"/>.</param>
    StagixIAPPaymentData CreatePayment(string productId, string productType, string productSubType, string source) => new(productId, new(
        productType, productSubType, productId, source, productId,
        (decimal)GetLocalizedPrice(productId), (decimal)GetUSDPriceFromProductId(productId), GetIsoCurrencyCode(productId)));
}
