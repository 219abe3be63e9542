using Varnolo.Save;

namespace Varnolo.Economy.Payments;

/// <summary>How many purchases of an offer are done that the log no longer tells.</summary>
/// <param name="ProductType">Empty for payments out of the wallet.</param>
internal sealed record PurchaseCount(string ProductType, string ProductSubType, int Count);

/// <summary>All that is saved of the player's purchases.</summary>
internal sealed class TransactionsData : SaveData
{
    /// <summary>The latest purchases and all that are open, the newest at the end.</summary>
    public List<Transaction> Transactions { get; set; } = [];

    public List<PurchaseCount> Counts { get; init; } = [];

    /// <summary>The keys under which gems and coins were granted, so that they are granted once.</summary>
    public HashSet<string> Claims { get; init; } = [];

    /// <summary>What was read and not understood. It is saved again as it was.</summary>
    public List<string> Unread { get; init; } = [];

    /// <summary>Forgets old purchases that are over, but not how many they were. Open ones are never forgotten.</summary>
    /// <param name="aggressive">Also those of more than a month ago, however few there are.</param>
    public void CullOldTransactions(DateTime now, bool aggressive)
    {
        const int Most = 1000;
        var pending = Transactions.FindAll(static purchase => purchase.IsPending);
        Transaction[] settled =
        [
            .. Transactions.Where(purchase => !purchase.IsPending && (!aggressive || purchase.CreatedAt >= now.AddDays(-30)))
                .OrderByDescending(static purchase => purchase.CreatedAt)
                .Take(Math.Max(0, Most - pending.Count)),
        ];
        var before = Transactions.Count;
        if (pending.Count + settled.Length == before) return;

        foreach (var forgotten in Transactions.Except(pending).Except(settled)) Count(forgotten);
        Transactions = [.. pending, .. settled];
        MarkAsDirty();
        Log.Info($"[PaymentsDataProvider] Culled {before - Transactions.Count} old transactions ({before} -> {Transactions.Count}). Kept {pending.Count} pending transactions.");
    }

    private void Count(Transaction forgotten)
    {
        if (forgotten.TransactionState != TransactionState.Complete) return;
        var data = (forgotten.PaymentData as StagixIAPPaymentData)?.IAPData;
        var (type, subType) = forgotten.IsPaidInStore ? (data?.ProductType ?? ProductType.None, data?.ProductSubType ?? "") : ("", "");
        var index = Counts.FindIndex(count => count.ProductType == type && count.ProductSubType == subType);
        if (index < 0) Counts.Add(new(type, subType, 1));
        else Counts[index] = Counts[index] with { Count = Counts[index].Count + 1 };
    }
}
