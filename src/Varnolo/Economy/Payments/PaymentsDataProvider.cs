using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players.Prizes;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Economy.Payments;

/// <summary>The log of all purchases, and the record of rewards granted to the wallet.</summary>
public interface IPaymentsDataProvider : IService, Prize.UniquePrizeClaimer
{
    void Reset();

    /// <summary>The number of completed purchases, including those no longer in the log.</summary>
    int TotalTransactions { get; }

    /// <summary>The number of completed purchases that were paid with money.</summary>
    int TotalIAPTransactions { get; }

    /// <summary>Saves the purchase if it has changed.</summary>
    void AddOrUpdateTransaction(Transaction transaction);

    /// <summary>How many times an offer was bought, including purchases in progress.</summary>
    int GetTransactionCountFromProductSubtype(string productType, string productSubType);

    /// <summary>The purchases waiting for their payment or their items.</summary>
    List<Transaction> GetPendingTransactions();

    /// <summary>The completed purchases that are still in the log.</summary>
    List<Transaction> GetCompleteTransactions();

    bool HasTransactionWithUid(string uid);

    /// <summary>
    /// Returns the purchase that a store order belongs to. If the order has no uid, this is the latest purchase of the product, preferably one that still lacks
    /// its payment.
    /// </summary>
    Transaction? Find(string uid, string productId);
}

/// <inheritdoc cref="IPaymentsDataProvider"/>
internal sealed partial class PaymentsDataProvider() : BaseCloudSaveDataProvider<TransactionsData>(autoInitialize: true), IPaymentsDataProvider
{
    private const int CullThreshold = 1100;

    public int TotalTransactions => Data.Transactions.Count(IsComplete) + Data.Counts.Sum(static count => count.Count);

    public int TotalIAPTransactions =>
        Data.Transactions.Count(static purchase => IsComplete(purchase) && purchase.IsPaidInStore)
        + Data.Counts.Where(static count => count.IsPaidInStore).Sum(static count => count.Count);

    private TransactionsData Data => _data ??= CreateEmptyData();

    public void AddOrUpdateTransaction(Transaction transaction)
    {
        if (string.IsNullOrEmpty(transaction.Uid))
        {
            Log.Error("[PaymentsDataProvider] Transaction missing UID");
            return;
        }
        // Keep its place in the log, because a late payment doesn't make it the latest purchase.
        var place = Data.Transactions.FindIndex(other => other.Uid == transaction.Uid);
        Data.Transactions.RemoveAll(other => other.Uid == transaction.Uid);
        Data.Transactions.Insert(place < 0 ? Data.Transactions.Count : place, transaction);
        if (transaction.IsDirty)
        {
            transaction.IsDirty = false;
            MarkAsDirty();
            Saves.ScheduleSave();
        }
        if (Data.Transactions.Count > CullThreshold) Data.CullOldTransactions(GameClock.UtcNow, aggressive: false);
    }

    public int GetTransactionCountFromProductSubtype(string productType, string productSubType)
    {
        if (string.IsNullOrEmpty(productType) || string.IsNullOrEmpty(productSubType)) return 0;
        var countInLog = Data.Transactions.Count(purchase =>
            purchase.TransactionState != TransactionState.Failed
            && purchase.PaymentData is StagixIAPPaymentData { IAPData: { } data }
            && data.ProductType == productType
            && data.ProductSubType == productSubType);
        var removedFromLog = Data.Counts.Where(count => count.ProductType == productType && count.ProductSubType == productSubType);
        return countInLog + removedFromLog.Sum(static count => count.Count);
    }

    public List<Transaction> GetPendingTransactions() => Data.Transactions.FindAll(static purchase => purchase.IsPending);

    public List<Transaction> GetCompleteTransactions() => Data.Transactions.FindAll(IsComplete);

    public bool HasTransactionWithUid(string uid) => uid.Length > 0 && Data.Transactions.Exists(purchase => purchase.Uid == uid);

    public Transaction? Find(string uid, string productId)
    {
        if (uid.Length > 0) return Data.Transactions.Find(purchase => purchase.Uid == uid);
        var purchases = Data.Transactions.FindAll(purchase => purchase.PaymentData.Id == productId && WasSentToStore(purchase));
        return purchases.FindLast(static purchase => !IsComplete(purchase)) ?? purchases.LastOrDefault();

        // A purchase isn't sent to the store while another one of the same product is pending.
        static bool WasSentToStore(Transaction purchase) => purchase.IsPaidInStore && purchase.FailureReason != PaymentResultType.ExistingPurchasePending;
    }

    public IEnumerable<string> ClaimedPrizes => Data.Claims;

    public bool IsClaimed(string uniquePrizeId) => Data.Claims.Contains(uniquePrizeId);

    public void Claim(string uniquePrizeId)
    {
        if (!Data.Claims.Add(uniquePrizeId)) return;
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    public void Forget(IReadOnlySet<string> uniquePrizeIds)
    {
        // Fill the set again. If the keys were only removed, new ones would take their places, and the order would be lost.
        string[] remaining = [.. Data.Claims.Where(id => !uniquePrizeIds.Contains(id))];
        Data.Claims.Clear();
        Data.Claims.UnionWith(remaining);
        MarkAsDirty();
    }

    private static bool IsComplete(Transaction purchase) => purchase.TransactionState == TransactionState.Complete;
}
