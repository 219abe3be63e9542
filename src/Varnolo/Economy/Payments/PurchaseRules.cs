namespace Varnolo.Economy.Payments;

/// <summary>The state of a purchase according to the store.</summary>
internal enum StorePurchaseState
{
    /// <summary>The store can't be reached, or hasn't delivered its outstanding orders yet.</summary>
    Unknown,

    /// <summary>The store has no outcome yet.</summary>
    None,

    Paid,
    Refused,
}

/// <summary>The next step for a purchase.</summary>
internal enum PurchaseStep { Wait, MarkPaid, Refuse, TimeOut, Grant, End }

/// <summary>Determines the next step of a purchase. Every purchase is first paid, then granted, then finished.</summary>
internal static class PurchaseRules
{
    /// <summary>How long a payment may take. If the store delivers later, the items are still granted.</summary>
    public static readonly TimeSpan Timeout = TimeSpan.FromMinutes(3);

    /// <param name="isLeftOver">
    /// Whether the game was closed while the store's payment dialog was open, so that the payment can no longer happen.
    /// </param>
    public static PurchaseStep Advance(
        Transaction purchase, DateTime now, StorePurchaseState storeState, bool isLeftOver = false) =>
        (purchase.TransactionState, purchase.IsPaidInStore, storeState) switch
    {
        (TransactionState.Complete or TransactionState.Failed, _, _) => PurchaseStep.End,
        (TransactionState.RewardPending, false, _) or (TransactionState.RewardPending, _, StorePurchaseState.Paid) => PurchaseStep.Grant,
        (TransactionState.PaymentPending, true, StorePurchaseState.Paid) => PurchaseStep.MarkPaid,
        (TransactionState.PaymentPending, true, StorePurchaseState.Refused) => PurchaseStep.Refuse,
        // Only the store knows whether a purchase has failed.
        (_, true, StorePurchaseState.Unknown) => PurchaseStep.Wait,
        (TransactionState.PaymentPending, true, _) when isLeftOver => PurchaseStep.Refuse,
        _ => now - purchase.CreatedAt >= Timeout ? PurchaseStep.TimeOut : PurchaseStep.Wait,
    };
}
