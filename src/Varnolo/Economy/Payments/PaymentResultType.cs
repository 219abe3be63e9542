using Varnolo.Economy.Store;

namespace Varnolo.Economy.Payments;

/// <summary>The outcomes of payments, as saved and reported.</summary>
internal static class PaymentResultType
{
    public const string Success = "Success";

    // The player cancelled or closed the game during the payment, or has too few coins or gems.
    public const string UserCancelled = "UserCancelled";
    public const string InsufficientFunds = "InsufficientFunds";

    // The game stopped the purchase, for example because the store can't be reached or took too long.
    public const string PurchasingUnavailable = "PurchasingUnavailable";
    public const string ExistingPurchasePending = "ExistingPurchasePending";
    public const string SignatureInvalid = "SignatureInvalid";
    public const string TransactionTimedOut = "TransactionTimedOut";

    // The store refused the purchase.
    public const string ProductUnavailable = "ProductUnavailable";
    public const string PaymentDeclined = "PaymentDeclined";
    public const string DuplicateTransaction = "DuplicateTransaction";
    public const string Unknown = "Unknown";

    /// <summary>Returns the outcome that has the same name as the store's failure reason, or <see cref="Unknown"/>.</summary>
    public static string FromPurchaseFailureReason(PurchaseFailureReason reason) => Enum.IsDefined(reason) ? reason.ToString() : Unknown;
}
