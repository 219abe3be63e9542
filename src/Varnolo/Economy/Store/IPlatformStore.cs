using Varnolo.Core.Services;

namespace Varnolo.Economy.Store;

/// <summary>The numbers are those of the store.</summary>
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

public sealed record PurchaseFailureDescription(string ProductId, PurchaseFailureReason Reason, string Message);

/// <summary>Something that the store sells.</summary>
/// <param name="PriceText">As the player reads it, with the currency.</param>
public sealed record StoreProduct(string Id, string Title, string PriceText, decimal Price, string CurrencyCode);

/// <summary>Something that the player has paid in the store.</summary>
/// <param name="Uid">What the purchase was started with; empty when the store did not keep it.</param>
/// <param name="Receipt">The store's proof.</param>
public sealed record StoreOrder(string ProductId, string Uid, string Receipt);

/// <summary>
/// A store of the platform that takes money. What was paid is delivered again at every start until it is confirmed, so
/// that nothing is lost between paying and getting.
/// </summary>
internal interface IPlatformStore : IService
{
    /// <summary>Also tells what was paid long ago or elsewhere.</summary>
    event Action<StoreOrder>? Delivered;

    event Action<PurchaseFailureDescription>? Failed;

    /// <summary>Whether it sells anything at the moment.</summary>
    bool IsOpen { get; }

    /// <summary>Connects, if that is possible. When it answers, everything that was not confirmed has been delivered again.</summary>
    Task<bool> Connect();

    /// <summary>Null for what the store does not sell.</summary>
    StoreProduct? Find(string productId);

    /// <summary>Shows the player the store's own sheet. Exactly one of the events follows, sooner or later.</summary>
    /// <param name="uid">Comes back with the order.</param>
    void Purchase(string productId, string uid);

    /// <summary>Ends a purchase: the player has got everything.</summary>
    void Confirm(StoreOrder order);
}

/// <summary>Where receipts are checked before anything is granted for them. Without a server there is nothing to check them against.</summary>
internal interface IReceiptValidator : IService
{
    Task<bool> IsGenuine(StoreOrder order);
}
