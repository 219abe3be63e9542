using Varnolo.Core.Services;
using Varnolo.Economy.Payments;

namespace Varnolo.Economy.Store;

/// <summary>
/// The game's access to the platform's store: prices, and paid or failed purchases that still have to be processed. To
/// buy something, use <see cref="PurchaseFlow"/>.
/// </summary>
public interface IIAPService : IService
{
    /// <summary>Whether the store is connected and open. If not, there are no prices and nothing can be bought.</summary>
    bool StagixPurchasingInitialized { get; }

    event Action<string>? OnPurchaseComplete;

    /// <summary>Raised when a purchase has failed, with the id of the product.</summary>
    event Action<string, PurchaseFailureDescription>? OnPurchaseDetailedFailed;

    /// <summary>The purchases that are paid but not confirmed yet.</summary>
    IReadOnlyList<StoreOrder> CompletedPurchases { get; }

    /// <summary>The purchases that have failed and haven't been removed yet.</summary>
    IReadOnlyList<PurchaseFailureDescription> FailedPurchases { get; }

    /// <summary>Tries to reach the store if it isn't connected yet.</summary>
    Task<bool> Connect();

    /// <param name="uid">The id of the purchase that the order or the failure will belong to.</param>
    void InitiatePurchase(string productId, string uid = "");

    StoreProduct? GetProduct(string productId);

    /// <summary>Returns the price with its currency, or "--" if the store doesn't sell the product.</summary>
    string GetLocalizedPriceString(string productId);

    double GetLocalizedPrice(string productId);

    /// <summary>The price at the end of the id, as in "com.brivonne.piggy.1.99", or 0 if there is none.</summary>
    double GetUSDPriceFromProductId(string productId);

    string GetIsoCurrencyCode(string productId);

    string GetProductName(string productId);

    /// <summary>
    /// Returns the struck-out price of an offer: the product's price, scaled by the ratio of <paramref name="higher"/> to <paramref name="lower"/>.
    /// </summary>
    string GetIncreasedPriceFor(string productId, decimal lower, decimal higher);

    /// <summary>Tells the store that the player has received what they paid for.</summary>
    void ConfirmPendingPurchase(string productId);

    void ConfirmPendingPurchase(StoreOrder order);

    bool HasCompletedPurchase(string productId);

    bool HasFailedPurchase(string productId, out PurchaseFailureDescription? description);

    /// <summary>Removes all failures of this product.</summary>
    void RemoveFailedPurchase(string productId);

    /// <summary>Creates a payment with all details of the product.</summary>
    /// <param name="productType">One of <see cref="ProductType"/>.</param>
    StagixIAPPaymentData CreatePayment(string productId, string productType, string productSubType, string source)
    {
        var product = new IAPData(
            ProductType: productType,
            ProductSubType: productSubType,
            ProductId: productId,
            Source: source,
            Sku: productId,
            Price: (decimal)GetLocalizedPrice(productId),
            UsdPrice: (decimal)GetUSDPriceFromProductId(productId),
            CurrencyCode: GetIsoCurrencyCode(productId));
        return new StagixIAPPaymentData(productId, product);
    }
}
