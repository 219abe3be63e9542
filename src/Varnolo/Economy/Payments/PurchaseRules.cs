namespace Varnolo.Economy.Payments;

/// <summary>What the store says about one purchase.</summary>
internal enum StoreWord
{
    /// <summary>Nothing at all: it cannot be reached, or has not told yet what it owes the player.</summary>
    Silent,

    /// <summary>It knows of no end.</summary>
    None,

    Paid,
    Refused,
}

/// <summary>What becomes of a purchase next.</summary>
internal enum PurchaseStep { Wait, MarkPaid, Refuse, TimeOut, Grant, End }

/// <summary>The way of every purchase: paid, granted, over.</summary>
internal static class PurchaseRules
{
    /// <summary>How long a payment may take. What the store delivers later is granted all the same.</summary>
    public static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    /// <param name="isLeftOver">The program ended while the store's sheet was open, so nobody pays any more.</param>
    public static PurchaseStep Advance(
        Transaction purchase, DateTime now, StoreWord store, bool isLeftOver = false) => (purchase.TransactionState, purchase.IsPaidInStore, store) switch
    {
        (TransactionState.Complete or TransactionState.Failed, _, _) => PurchaseStep.End,
        (TransactionState.RewardPending, false, _) or (TransactionState.RewardPending, _, StoreWord.Paid) => PurchaseStep.Grant,
        (TransactionState.PaymentPending, true, StoreWord.Paid) => PurchaseStep.MarkPaid,
        (TransactionState.PaymentPending, true, StoreWord.Refused) => PurchaseStep.Refuse,
        // Without the store nobody can say that a purchase has failed.
        (_, true, StoreWord.Silent) => PurchaseStep.Wait,
        (TransactionState.PaymentPending, true, _) when isLeftOver => PurchaseStep.Refuse,
        _ => now - purchase.CreatedAt >= Patience ? PurchaseStep.TimeOut : PurchaseStep.Wait,
    };
}
