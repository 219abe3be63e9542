using Varnolo.Core.Services;
using Varnolo.Economy.Payments;

namespace Varnolo.Economy.Store;

/// <summary>
/// The game's access to the platform's store: its products, and paid or failed purchases that still have to be processed. <see cref="StorePrices"/> reads the
/// prices. To buy something, use <see cref="PurchaseFlow"/>.
/// </summary>
public interface IIAPService : IService
{
    /// <summary>Whether the store is connected and open. If not, there are no prices and nothing can be bought.</summary>
    bool IsOpen { get; }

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

    /// <summary>Returns the product, or null if the store is closed or doesn't sell it.</summary>
    StoreProduct? GetProduct(string productId);

    /// <summary>Tells the store that the player has received what they paid for.</summary>
    void ConfirmPendingPurchase(StoreOrder order);

    /// <summary>Removes all failures of this product.</summary>
    void RemoveFailedPurchase(string productId);
}
