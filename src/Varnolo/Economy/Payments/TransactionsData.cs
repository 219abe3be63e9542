using Newtonsoft.Json;
using Varnolo.Save;

namespace Varnolo.Economy.Payments;

/// <summary>The number of completed purchases of an offer that are no longer in the log.</summary>
/// <param name="ProductType">Empty for payments from the wallet.</param>
internal sealed record PurchaseCount(string ProductType, string ProductSubType, int Count)
{
    [JsonIgnore] public bool IsPaidInStore => ProductType != "";
}

/// <summary>Everything that is saved about the player's purchases.</summary>
internal sealed class TransactionsData : SaveData
{
    /// <summary>All open purchases, and the latest completed and failed ones, in the order in which they began.</summary>
    public List<Transaction> Transactions { get; set; } = [];

    /// <summary>The completed purchases that are no longer in the log.</summary>
    public List<PurchaseCount> Counts { get; init; } = [];

    /// <summary>The keys of granted gem and coin rewards, and of granted store orders without a uid, oldest first, so that none is granted twice.</summary>
    public HashSet<string> Claims { get; init; } = [];

    /// <summary>Entries that couldn't be read. They are saved again unchanged.</summary>
    public List<string> Unread { get; init; } = [];

    /// <summary>Removes old completed and failed purchases from the log, but keeps count of the completed ones.</summary>
    /// <param name="aggressive">
    /// Whether to also remove those that are more than 30 days old, however few there are, and those that the player couldn't afford.
    /// </param>
    public void CullOldTransactions(DateTime now, bool aggressive)
    {
        const int MaxCount = 1000, MaxDays = 30;
        var pendingCount = Transactions.Count(static purchase => purchase.IsPending);
        var finished = Transactions.Where(purchase => !purchase.IsPending && !(aggressive && IsObsolete(purchase)))
            .OrderByDescending(static purchase => purchase.CreatedAt)
            .Take(Math.Max(0, MaxCount - pendingCount))
            .ToHashSet();
        var countBefore = Transactions.Count;
        var kept = Transactions.FindAll(purchase => purchase.IsPending || finished.Contains(purchase));
        if (kept.Count == countBefore) return;

        foreach (var removed in Transactions.Except(kept)) AddToCounts(removed);
        Transactions = kept;
        MarkAsDirty();
        Log.Info(
            $"[PaymentsDataProvider] Culled {countBefore - Transactions.Count} old transactions ({countBefore} -> {Transactions.Count}). "
            + $"Kept {pendingCount} pending transactions.");

        // Failed purchases from the store stay for a while, because their payment may still arrive.
        bool IsObsolete(Transaction purchase) =>
            purchase.CreatedAt < now.AddDays(-MaxDays) || (purchase.TransactionState == TransactionState.Failed && !purchase.IsPaidInStore);
    }

    /// <summary>
    /// Returns a copy with only the last 100 payments from the wallet, because a shared cloud rejects long saves. The others are still counted.
    /// </summary>
    public TransactionsData ShortenForCloud()
    {
        const int MaxFromWallet = 100;
        var removed = Transactions.Where(static purchase => !purchase.IsPending && !purchase.IsPaidInStore)
            .OrderByDescending(static purchase => purchase.CreatedAt)
            .Skip(MaxFromWallet)
            .ToHashSet();
        var copy = new TransactionsData { Transactions = Transactions.FindAll(purchase => !removed.Contains(purchase)), Counts = [.. Counts], Claims = Claims };
        foreach (var purchase in removed) copy.AddToCounts(purchase);
        return copy;
    }

    private void AddToCounts(Transaction purchase)
    {
        if (purchase.TransactionState != TransactionState.Complete) return;
        var product = (purchase.PaymentData as StagixIAPPaymentData)?.IAPData;
        var type = purchase.IsPaidInStore ? product?.ProductType ?? ProductType.None : "";
        var subType = product?.ProductSubType ?? "";
        var index = Counts.FindIndex(count => count.ProductType == type && count.ProductSubType == subType);
        if (index < 0) Counts.Add(new PurchaseCount(type, subType, Count: 1));
        else Counts[index] = Counts[index] with { Count = Counts[index].Count + 1 };
    }
}
