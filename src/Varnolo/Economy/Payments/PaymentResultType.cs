using Varnolo.Economy.Store;

namespace Varnolo.Economy.Payments;

/// <summary>The outcomes of payments, as saved and reported.</summary>
internal static class PaymentResultType
{
    public const string Success = "Success";
    public const string PurchasingUnavailable = "PurchasingUnavailable";
    public const string ExistingPurchasePending = "ExistingPurchasePending";
    public const string ProductUnavailable = "ProductUnavailable";
    public const string UserCancelled = "UserCancelled";
    public const string Unknown = "Unknown";
    public const string DuplicateTransaction = "DuplicateTransaction";
    public const string SignatureInvalid = "SignatureInvalid";
    public const string PaymentDeclined = "PaymentDeclined";
    public const string InsufficientFunds = "InsufficientFunds";
    public const string TransactionTimedOut = "TransactionTimedOut";

    /// <summary>Returns the outcome that has the same name as the store's failure reason, or <see cref="Unknown"/>.</summary>
    public static string FromPurchaseFailureReason(PurchaseFailureReason reason) => Enum.IsDefined(reason) ? reason.ToString() : Unknown;
}
