namespace Varnolo.Economy.Payments;

/// <summary>What the store says about a purchase.</summary>
internal enum StorePurchaseState
{
    /// <summary>The player pays with a currency from the wallet.</summary>
    NotInvolved,

    /// <summary>The store can't be reached, or hasn't delivered its outstanding orders yet.</summary>
    Unknown,

    /// <summary>The store has no outcome yet.</summary>
    None,

    Paid,
    Refused,
}

/// <summary>The next step for a purchase.</summary>
internal enum PurchaseStep { Wait, MarkPaid, Refuse, TimeOut, Grant, End }

/// <summary>What to do with a paid order whose purchase isn't in progress.</summary>
internal enum LateOrderStep
{
    /// <summary>Continue the purchase.</summary>
    Resume,

    /// <summary>Only tell the store that the player has the items.</summary>
    Confirm,

    /// <summary>Do nothing until the store delivers the order again at the next launch.</summary>
    Leave,
}

/// <summary>
/// Determines the next step of a purchase. Every purchase is first paid, then granted, then finished. A failed purchase is finished as well, but it's resumed
/// if the store delivers a paid order for it later.
/// </summary>
internal static class PurchaseRules
{
    /// <summary>How long a payment may take. If the store delivers later, <see cref="GetLateOrderStep"/> decides.</summary>
    public static readonly TimeSpan Timeout = TimeSpan.FromMinutes(3);

    /// <param name="isLeftOver">
    /// Whether the game was closed while the store's payment dialog was open, so that the payment can no longer happen.
    /// </param>
    public static PurchaseStep GetNextStep(Transaction purchase, StorePurchaseState store, DateTime now, bool isLeftOver = false)
    {
        var waitOrTimeOut = now - purchase.CreatedAt >= Timeout ? PurchaseStep.TimeOut : PurchaseStep.Wait;
        return (purchase.TransactionState, store) switch
        {
            // The wallet normally pays at once.
            (TransactionState.PaymentPending, StorePurchaseState.NotInvolved) => waitOrTimeOut,
            (TransactionState.PaymentPending, StorePurchaseState.Unknown) => PurchaseStep.Wait,
            (TransactionState.PaymentPending, StorePurchaseState.None) => isLeftOver ? PurchaseStep.Refuse : waitOrTimeOut,
            (TransactionState.PaymentPending, StorePurchaseState.Paid) => PurchaseStep.MarkPaid,
            (TransactionState.PaymentPending, StorePurchaseState.Refused) => PurchaseStep.Refuse,

            (TransactionState.RewardPending, StorePurchaseState.NotInvolved) => PurchaseStep.Grant,
            (TransactionState.RewardPending, StorePurchaseState.Paid) => PurchaseStep.Grant,
            (TransactionState.RewardPending, StorePurchaseState.Unknown) => PurchaseStep.Wait,
            // Another device may have received the order.
            (TransactionState.RewardPending, StorePurchaseState.None or StorePurchaseState.Refused) => waitOrTimeOut,

            // From now on, GetLateOrderStep decides what happens to orders for this purchase.
            (TransactionState.Complete or TransactionState.Failed, _) => PurchaseStep.End,
            _ => throw new ArgumentOutOfRangeException(nameof(purchase), (purchase.TransactionState, store), "Unknown state"),
        };
    }

    /// <summary>Determines what to do with a paid order whose purchase isn't in progress.</summary>
    /// <param name="purchase">The state of the order's purchase.</param>
    public static LateOrderStep GetLateOrderStep(TransactionState purchase) => purchase switch
    {
        // The player has paid after all, for example after the timeout.
        TransactionState.Failed => LateOrderStep.Resume,
        // The game was closed before it could confirm the order.
        TransactionState.Complete => LateOrderStep.Confirm,
        // The items couldn't be granted, or the purchase comes from a save that was loaded after the launch. The next launch resumes it.
        TransactionState.RewardPending or TransactionState.PaymentPending => LateOrderStep.Leave,
        _ => throw new ArgumentOutOfRangeException(nameof(purchase), purchase, "Unknown state"),
    };
}
