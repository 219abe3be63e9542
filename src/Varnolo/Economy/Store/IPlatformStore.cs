using Varnolo.Core.Services;

namespace Varnolo.Economy.Store;

/// <summary>Why a purchase failed. The values match those that the store uses.</summary>
public enum PurchaseFailureReason
{
    PurchasingUnavailable = 0,
    ExistingPurchasePending = 1,
    ProductUnavailable = 2,
    SignatureInvalid = 3,
    UserCancelled = 4,
    PaymentDeclined = 5,
    DuplicateTransaction = 6,
    Unknown = 7,
}

public sealed record PurchaseFailureDescription(string ProductId, PurchaseFailureReason Reason, string Message)
{
    /// <summary>The id of the purchase that failed. Empty if the store didn't keep it.</summary>
    public string Uid { get; init; } = "";
}

/// <summary>A product in the store.</summary>
/// <param name="PriceText">The price as shown to the player, with the currency.</param>
public sealed record StoreProduct(string Id, string Title, string PriceText, decimal Price, string CurrencyCode);

/// <summary>A purchase that the player has paid for in the store.</summary>
/// <param name="Uid">The id that the purchase was started with. Empty if the store didn't keep it.</param>
/// <param name="Receipt">The store's proof of payment. Different for each order, but the same whenever that order is delivered again.</param>
public sealed record StoreOrder(string ProductId, string Uid, string Receipt);

/// <summary>
/// The store of the player's platform. Paid orders are delivered again at every start until they are confirmed, so that
/// nothing is lost between the payment and the grant. The events may be raised on any thread.
/// </summary>
internal interface IPlatformStore : IService
{
    /// <summary>Raised for every paid order that isn't confirmed yet, even if it was paid long ago or on another device.</summary>
    event Action<StoreOrder>? Delivered;

    event Action<PurchaseFailureDescription>? Failed;

    /// <summary>Whether the store currently sells anything.</summary>
    bool IsOpen { get; }

    /// <summary>Connects, if possible. When it completes, all unconfirmed orders have been delivered again.</summary>
    Task<bool> Connect();

    /// <summary>Returns the product, or null if the store doesn't sell it.</summary>
    StoreProduct? Find(string productId);

    /// <summary>Shows the store's payment dialog. Exactly one of the events is raised once the outcome is known.</summary>
    /// <param name="uid">The id of the purchase. Returned with the order or the failure.</param>
    void Purchase(string productId, string uid);

    /// <summary>Completes an order after the player has received everything.</summary>
    void Confirm(StoreOrder order);
}

/// <summary>Checks receipts before anything is granted for them. Without a server there is nothing to check them against.</summary>
internal interface IReceiptValidator : IService
{
    Task<bool> IsGenuine(StoreOrder order);
}
