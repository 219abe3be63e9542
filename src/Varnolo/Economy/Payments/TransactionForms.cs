/*
 * Builds storable copies of the purchase log and turns them back into purchases, holding no state
 * between calls. Writing maps each purchase to a flat form, with its state as a name, and marks
 * the log as in order. Reading the local text or the cloud's record takes one purchase at a time
 * through TryRead, so that a bad entry doesn't cost the others, and then runs Upgrade, which
 * depends on which fields were stored. Failed local entries are kept as raw text, those from the
 * cloud are left out. Older saves are converted without TryRead or Upgrade.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Economy.Rewards;
using Varnolo.Online.Cloud;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Economy.Payments;

/// <summary>
/// Converts the purchase log, <see cref="TransactionsData"/>, to and from its stored forms: the local text (<see cref="SerializableLog"/>), the cloud's record
/// (<see cref="FirestoreTransactionsData"/>) and the older list in the player's profile (<see cref="PurchaseProfile"/>).
/// </summary>
internal static class TransactionForms
{
    /// <summary>
    /// Leaves null fields out of the text. ToText relies on this to omit empty counts and unread
    /// entries, which FromText reads back as empty lists.
    /// </summary>
    private static readonly JsonSerializerSettings TextSettings = new() { NullValueHandling = NullValueHandling.Ignore };

    // The names and their order define the file format.
    internal sealed record SerializableTransaction(
        string Uid, SerializableIPaymentData? PaymentData, string TransactionState, RewardData? RewardData, string? FailureReason, string? CreatedAt,
        bool IsDirty);

    /// <summary>
    /// The details are null for wallet payments, and for store purchases that have none. On
    /// reading, the type alone decides between the two.
    /// </summary>
    internal sealed record SerializableIPaymentData(string Type, string? Id, int Amount, FirestoreIAPData? SerializableIAPData);

    /// <summary>
    /// Claims and IsInOrder also tell Upgrade which version wrote the log, so a missing field means
    /// something different from an empty one.
    /// </summary>
    internal sealed record SerializableLog(
        List<SerializableTransaction> Transactions, List<PurchaseCount>? Counts, HashSet<string>? Claims, List<string>? Unread, bool IsInOrder);

    /// <summary>
    /// Claims are written even when empty. If they were left out like empty counts, the next
    /// FromText would take the log for an older one and clear the items of completed purchases.
    /// Nothing is sorted here, so IsInOrder is only true if the list already starts with the oldest
    /// purchase.
    /// </summary>
    public static string ToText(TransactionsData log) => JsonConvert.SerializeObject(
        new SerializableLog(
            log.Transactions.ConvertAll(ToSerializable),
            log.Counts.Count == 0 ? null : log.Counts,
            log.Claims,
            log.Unread.Count == 0 ? null : log.Unread,
            IsInOrder: true),
        TextSettings);

    /// <summary>Reads the local text. Never throws: entries that can't be read are kept for a later version that may understand them.</summary>
    public static TransactionsData FromText(string text)
    {
        // Created outside the try block, so that whatever was read before a failure is still
        // returned.
        var log = new TransactionsData();
        // A player without a save has an empty log. JObject.Parse would throw on empty text, and
        // the catch block would then add a useless unread entry.
        if (text.Length == 0) return log;
        try
        {
            // Parsed into a tree rather than directly into SerializableLog, so that each purchase
            // can fail alone and missing fields can be told from empty ones.
            var stored = JObject.Parse(text);
            foreach (var item in stored["Transactions"] as JArray ?? [])
            {
                if (TryRead(item) is { } purchase) log.Transactions.Add(purchase);
                else log.Unread.Add(item.ToString(Formatting.None));
            }
            log.Counts.AddRange(stored["Counts"]?.ToObject<PurchaseCount[]>() ?? []);
            log.Claims.UnionWith(stored["Claims"]?.ToObject<string[]>() ?? []);
            // Entries that were set aside earlier are only carried over as text. They don't go
            // through TryRead again.
            log.Unread.AddRange(stored["Unread"]?.ToObject<string[]>() ?? []);
            // Runs last, because it changes the purchases read above. An empty "Claims" array
            // still counts as having claims, and a missing "IsInOrder" counts as false, which
            // leads to sorting.
            Upgrade(log, hasClaims: stored["Claims"] != null, isInOrder: stored["IsInOrder"] is JValue { Value: true });
        }
        catch (JsonException exception)
        {
            Log.Exception(exception, $"[PaymentsDataProvider] Deserialization failed: {exception.Message}");
            // If the text as a whole can't be processed, all of it becomes a single unread entry,
            // so that the next save doesn't lose it.
            log.Unread.Add(text);
        }
        return log;
    }

    /// <summary>
    /// Unread entries aren't part of the record and stay in the local text only. Claims are set
    /// even when empty, because FromRecord takes null as a sign of an older log.
    /// </summary>
    public static FirestoreTransactionsData ToRecord(TransactionsData log) => new()
    {
        Transactions = log.Transactions.ConvertAll(static purchase => new FirestoreTransaction
        {
            Uid = purchase.Uid,
            CreatedAt = Timestamp.From(purchase.CreatedAt),
            TransactionState = purchase.TransactionState.ToString(),
            FailureReason = purchase.FailureReason,
            PaymentData = new()
            {
                Id = purchase.PaymentData.Id,
                Amount = purchase.PaymentData.Amount,
                Type = purchase.PaymentData.Type,
                IAPData = ToProductRecord(purchase.PaymentData),
            },
            RewardData = purchase.RewardData.RewardItems.ToFirestoreRewardItem(),
        }),
        Counts = log.Counts.ConvertAll(static count => new FirestorePurchaseCount
        {
            ProductType = count.ProductType,
            ProductSubType = count.ProductSubType,
            Count = count.Count,
        }),
        Claims = [.. log.Claims],
        IsInOrder = true,
    };

    /// <summary>Reads the cloud's record. Purchases that can't be read are skipped.</summary>
    public static TransactionsData FromRecord(FirestoreTransactionsData record)
    {
        // Unreadable purchases stay in this list as null, so that they can be counted: with 5
        // stored and 2 unreadable, OfType keeps 3, and the log message reports 2 as skipped.
        var purchases = (record.Transactions ?? []).ConvertAll(TryRead);
        var log = new TransactionsData
        {
            Transactions = [.. purchases.OfType<Transaction>()],
            Counts = [.. (record.Counts ?? []).Select(static count => new PurchaseCount(count.ProductType ?? "", count.ProductSubType ?? "", count.Count))],
            Claims = [.. record.Claims ?? []],
        };
        // Has to check the record rather than the new log, where missing claims have already
        // become an empty set.
        Upgrade(log, hasClaims: record.Claims != null, record.IsInOrder);
        var skipped = purchases.Count - log.Transactions.Count;
        Log.Info($"[PaymentsData] Successfully loaded {log.Transactions.Count} transactions{(skipped == 0 ? "" : $" ({skipped} skipped due to errors)")}");
        return log;
    }

    /// <summary>Reads the purchases in a save from an older version. Throws if the text is invalid.</summary>
    public static TransactionsData FromOlderSave(string text)
    {
        var log = new TransactionsData();
        // The profile is JSON stored as a string inside the JSON of the save, so it has to be
        // parsed a second time.
        var profile = (string?)JObject.Parse(text)["playerProfile"];
        if (string.IsNullOrEmpty(profile)) return log;
        var purchases = JObject.Parse(profile)["purchaseProfile"]?.ToObject<PurchaseProfile>()?.PurchaseHistory;
        foreach (var purchase in purchases ?? [])
        {
            // An entry without a product ID counts as a payment from the wallet. Its price is unknown, and nothing depends on it.
            IPaymentData payment = string.IsNullOrEmpty(purchase.Sku)
                ? WalletPaymentData.Gems(1)
                : new StagixIAPPaymentData(purchase.Sku, new IAPData(
                    ProductType: purchase.ProductType ?? "",
                    ProductSubType: purchase.PurchaseId ?? "",
                    ProductId: purchase.Sku,
                    Source: purchase.Source ?? "",
                    Sku: purchase.Sku,
                    Price: ToDecimal(purchase.Price),
                    UsdPrice: ToDecimal(purchase.USDPrice),
                    CurrencyCode: purchase.CurrencyCode ?? ""));
            // Each conversion creates new uids, so converting the same save twice gives purchases
            // that can't be matched by uid. Without a date, a purchase counts as the oldest and is
            // among the first that CullOldTransactions removes.
            log.Transactions.Add(new Transaction(Guid.NewGuid().ToString(), payment, new RewardData())
            {
                CreatedAt = purchase.DateOfPurchase ?? DateTime.MinValue,
                TransactionState = TransactionState.Complete,
            });
        }
        Log.Info($"[PaymentsDataProvider] Converted {log.Transactions.Count} legacy transactions");
        return log;
    }

    /// <summary>Adapts a log that an earlier version of the game saved.</summary>
    /// <param name="hasClaims">Whether the log lists the rewards that were granted. See <see cref="TransactionsData.Claims"/>.</param>
    /// <param name="isInOrder">Whether the log starts with the oldest purchase.</param>
    private static void Upgrade(TransactionsData log, bool hasClaims, bool isInOrder)
    {
        // Only completed purchases lose their items. Pending ones still need them, and so do
        // failed ones, because a late payment can resume them.
        if (!hasClaims)
        {
            // Without claims, the game would grant the items of completed purchases again, so remove them.
            foreach (var purchase in log.Transactions)
                if (purchase.TransactionState == TransactionState.Complete) purchase.RewardData.RewardItems.Clear();
        }
        // Earlier versions put the latest purchases first.
        if (!isInOrder) log.Transactions = [.. log.Transactions.OrderBy(static purchase => purchase.CreatedAt)];
    }

    /// <summary>
    /// IsDirty is written as false but not read back: a loaded purchase starts with the default of
    /// Transaction, which is true.
    /// </summary>
    private static SerializableTransaction ToSerializable(Transaction purchase) => new(
        purchase.Uid,
        new SerializableIPaymentData(
            purchase.PaymentData.Type, purchase.PaymentData.Id, purchase.PaymentData.Amount, ToProductRecord(purchase.PaymentData)),
        purchase.TransactionState.ToString(),
        purchase.RewardData,
        purchase.FailureReason,
        SaveDateTimeUtils.ToText(purchase.CreatedAt),
        IsDirty: false);

    /// <summary>Reads a purchase from the local text. Returns null if that's impossible.</summary>
    private static Transaction? TryRead(JToken item)
    {
        try
        {
            var stored = item.ToObject<SerializableTransaction>();
            // Also rejects a JSON null. The reward list may be empty but not null, because Upgrade
            // and the granting code use it without a check. Any payment type other than the
            // wallet's is then read as a store purchase, even without product details.
            if (stored is not { Uid.Length: > 0, PaymentData: { } payment, RewardData.RewardItems: not null }) return null;
            IPaymentData paymentData = payment.Type == WalletPaymentData.TypeName
                ? ReadWalletPayment(payment.Id, payment.Amount)
                : ReadStorePayment(payment.Id, payment.Amount, payment.SerializableIAPData);
            // An unknown state becomes Complete here, but Failed when it comes from the cloud.
            return new Transaction(stored.Uid, paymentData, stored.RewardData)
            {
                TransactionState = Transaction.ParseStringAsTransactionState(stored.TransactionState),
                FailureReason = stored.FailureReason ?? "",
                CreatedAt = SaveDateTimeUtils.ParseStringAsDateTime(stored.CreatedAt),
            };
        }
        catch (Exception exception) when (exception is JsonException or FormatException or ArgumentException)
        {
            Log.Exception(exception, "[PaymentsDataProvider] Could not read a purchase; its data is kept unchanged");
            // Makes FromText keep the entry's text in Unread.
            return null;
        }
    }

    /// <summary>Reads a purchase from the cloud's record. Returns null if that's impossible.</summary>
    private static Transaction? TryRead(FirestoreTransaction? stored)
    {
        if (stored is not { Uid.Length: > 0, PaymentData: { } payment })
        {
            Log.Warning($"[PaymentsData] Transaction {stored?.Uid} missing UID or payment data");
            return null;
        }
        // Stricter than the local text, which accepts a store purchase without details. After this
        // check, missing details can only mean a wallet payment, so the next step chooses by the
        // details instead of the type.
        if (payment is { Type: not WalletPaymentData.TypeName, IAPData: null })
        {
            Log.Warning("[PaymentsData] IAP payment type but missing IAP data");
            return null;
        }
        IPaymentData paymentData = payment.IAPData == null
            ? ReadWalletPayment(payment.Id, payment.Amount)
            : ReadStorePayment(payment.Id, payment.Amount, payment.IAPData);
        return new Transaction(stored.Uid, paymentData, new RewardData(stored.RewardData.ToRewardItem()))
        {
            TransactionState = ReadState(stored.TransactionState),
            FailureReason = stored.FailureReason ?? "",
            CreatedAt = stored.CreatedAt.ToDateTime(),
        };
    }

    /// <summary>Only accepts names, because the text "0" would be parsed as a state that grants the items.</summary>
    private static TransactionState ReadState(string? name)
    {
        // The comparison is exact and case-sensitive. Null matches no name, so it ends up as
        // Failed too.
        if (Enum.GetNames<TransactionState>().Contains(name)) return Enum.Parse<TransactionState>(name!);
        Log.Warning($"[PaymentsData] Failed to parse transaction state '{name}' - defaulting to Failed");
        // Failed purchases aren't granted at launch, but if the store delivers a matching order,
        // HandleLateOrder can still resume them.
        return TransactionState.Failed;
    }

    /// <summary>
    /// A payment without a currency counts as one in gems.
    /// </summary>
    private static WalletPaymentData ReadWalletPayment(string? id, int amount) => new(id ?? WalletConst.GemID, amount);

    private static StagixIAPPaymentData ReadStorePayment(string? id, int amount, FirestoreIAPData? product) =>
        new(id ?? "", product == null ? null : FromProductRecord(product), amount);

    /// <summary>Returns the details of a store purchase, or null for a payment from the wallet.</summary>
    private static FirestoreIAPData? ToProductRecord(IPaymentData payment)
    {
        // Store purchases without details give null as well.
        if (payment is not StagixIAPPaymentData { IAPData: { } data }) return null;
        return new FirestoreIAPData
        {
            ProductType = data.ProductType,
            ProductSubType = data.ProductSubType,
            ProductId = data.ProductId,
            Source = data.Source,
            Sku = data.Sku,
            Price = (double)data.Price,
            UsdPrice = (double)data.UsdPrice,
            CurrencyCode = data.CurrencyCode,
        };
    }

    /// <summary>
    /// A missing currency becomes USD here, whereas FromOlderSave leaves it empty.
    /// </summary>
    private static IAPData FromProductRecord(FirestoreIAPData stored) => new(
        stored.ProductType ?? "",
        stored.ProductSubType ?? "",
        stored.ProductId ?? "",
        stored.Source ?? "",
        stored.Sku ?? "",
        ToDecimal(stored.Price),
        ToDecimal(stored.UsdPrice),
        stored.CurrencyCode ?? "USD");

    /// <summary>
    /// The cast throws if the value is outside the range of decimal: 1E30 becomes decimal.MaxValue
    /// and -1E30 decimal.MinValue. TryRead doesn't catch OverflowException, so without this one
    /// extreme price would stop the whole log from loading.
    /// </summary>
    private static decimal ToDecimal(double value)
    {
        try
        {
            return (decimal)value;
        }
        catch (OverflowException)
        {
            Log.Warning($"[PaymentsData] Decimal overflow for value {value} - clamping");
            return value > 0 ? decimal.MaxValue : decimal.MinValue;
        }
    }
}
