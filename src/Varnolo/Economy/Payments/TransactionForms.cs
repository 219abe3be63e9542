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
/// Converts the purchase log to and from its stored forms: the local text, the cloud's record and the older list in the player's profile.
/// </summary>
internal static class TransactionForms
{
    private static readonly JsonSerializerSettings TextSettings = new() { NullValueHandling = NullValueHandling.Ignore };

    // The names and their order define the file format.
    internal sealed record SerializableTransaction(
        string Uid, SerializableIPaymentData? PaymentData, string TransactionState, RewardData? RewardData, string? FailureReason, string? CreatedAt,
        bool IsDirty);

    internal sealed record SerializableIPaymentData(string Type, string? Id, int Amount, SerializableIAPData? SerializableIAPData);

    internal sealed record SerializableIAPData(
        string? ProductType, string? ProductSubType, string? ProductId, string? Source, string? Sku, double Price, double UsdPrice, string? CurrencyCode);

    internal sealed record SerializableLog(
        List<SerializableTransaction> Transactions, List<PurchaseCount>? Counts, HashSet<string>? Claims, List<string>? Unread, bool IsInOrder);

    public static string ToText(TransactionsData log) => JsonConvert.SerializeObject(
        new SerializableLog(
            log.Transactions.ConvertAll(ToSerializable),
            log.Counts.Count == 0 ? null : log.Counts,
            log.Claims.Count == 0 ? null : log.Claims,
            log.Unread.Count == 0 ? null : log.Unread,
            IsInOrder: true),
        TextSettings);

    /// <summary>Reads the local text. Never throws: entries that can't be read are kept for a later version that may understand them.</summary>
    public static TransactionsData FromText(string text)
    {
        var log = new TransactionsData();
        if (text.Length == 0) return log;
        try
        {
            var stored = JObject.Parse(text);
            foreach (var item in stored["Transactions"] as JArray ?? [])
            {
                if (TryRead(item) is { } purchase) log.Transactions.Add(purchase);
                else log.Unread.Add(item.ToString(Formatting.None));
            }
            log.Counts.AddRange(stored["Counts"]?.ToObject<PurchaseCount[]>() ?? []);
            log.Claims.UnionWith(stored["Claims"]?.ToObject<string[]>() ?? []);
            log.Unread.AddRange(stored["Unread"]?.ToObject<string[]>() ?? []);
            if (stored["IsInOrder"] is not JValue { Value: true }) SortByTime(log);
        }
        catch (JsonException exception)
        {
            Log.Exception(exception, $"[PaymentsDataProvider] Deserialization failed: {exception.Message}");
            log.Unread.Add(text);
        }
        return log;
    }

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
                IAPData = purchase.PaymentData is StagixIAPPaymentData { IAPData: { } data }
                    ? new()
                    {
                        ProductType = data.ProductType,
                        ProductSubType = data.ProductSubType,
                        ProductId = data.ProductId,
                        Source = data.Source,
                        Sku = data.Sku,
                        Price = (double)data.Price,
                        UsdPrice = (double)data.UsdPrice,
                        CurrencyCode = data.CurrencyCode,
                    }
                    : null,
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

    public static TransactionsData FromRecord(FirestoreTransactionsData record)
    {
        var purchases = (record.Transactions ?? []).ConvertAll(FromRecord);
        var log = new TransactionsData
        {
            Transactions = [.. purchases.OfType<Transaction>()],
            Counts = [.. (record.Counts ?? []).Select(static count => new PurchaseCount(count.ProductType ?? "", count.ProductSubType ?? "", count.Count))],
            Claims = [.. record.Claims ?? []],
        };
        if (!record.IsInOrder) SortByTime(log);
        var skipped = purchases.Count - log.Transactions.Count;
        Log.Info($"[PaymentsData] Successfully loaded {log.Transactions.Count} transactions{(skipped == 0 ? "" : $" ({skipped} skipped due to errors)")}");
        return log;
    }

    /// <summary>Reads the purchases in a save from an older version. Throws if the text is invalid.</summary>
    public static TransactionsData FromOlderSave(string text)
    {
        var log = new TransactionsData();
        if ((string?)JObject.Parse(text)["playerProfile"] is not { Length: > 0 } profile) return log;
        foreach (var purchase in JObject.Parse(profile)["purchaseProfile"]?.ToObject<PurchaseProfile>()?.PurchaseHistory ?? [])
        {
            IPaymentData payment = string.IsNullOrEmpty(purchase.Sku)
                ? WalletPaymentData.Gems(1)
                : new StagixIAPPaymentData(purchase.Sku, new(
                    purchase.ProductType ?? "", purchase.PurchaseId ?? "", purchase.Sku, purchase.Source ?? "", purchase.Sku,
                    ToDecimal(purchase.Price), ToDecimal(purchase.USDPrice), purchase.CurrencyCode ?? ""));
            log.Transactions.Add(new(Guid.NewGuid().ToString(), payment, new())
            {
                CreatedAt = purchase.DateOfPurchase ?? DateTime.MinValue,
                TransactionState = TransactionState.Complete,
            });
        }
        Log.Info($"[PaymentsDataProvider] Converted {log.Transactions.Count} legacy transactions");
        return log;
    }

    /// <summary>Restores the order of a log that an earlier version of the game saved, which put the latest purchases first.</summary>
    private static void SortByTime(TransactionsData log) => log.Transactions = [.. log.Transactions.OrderBy(static purchase => purchase.CreatedAt)];

    private static SerializableTransaction ToSerializable(Transaction purchase)
    {
        var data = (purchase.PaymentData as StagixIAPPaymentData)?.IAPData;
        return new(
            purchase.Uid,
            new(purchase.PaymentData.Type, purchase.PaymentData.Id, purchase.PaymentData.Amount,
                data == null
                    ? null
                    : new(
                        data.ProductType, data.ProductSubType, data.ProductId, data.Source, data.Sku, (double)data.Price, (double)data.UsdPrice,
                        data.CurrencyCode)),
            purchase.TransactionState.ToString(), purchase.RewardData, purchase.FailureReason, SaveDateTimeUtils.ToText(purchase.CreatedAt), IsDirty: false);
    }

    private static Transaction? TryRead(JToken item)
    {
        try
        {
            if (item.ToObject<SerializableTransaction>() is not { Uid.Length: > 0, PaymentData: { } payment, RewardData.RewardItems: not null } stored)
                return null;
            var data = payment.SerializableIAPData;
            return new(
                stored.Uid,
                payment.Type == WalletPaymentData.TypeName
                    ? new WalletPaymentData(payment.Id ?? WalletConst.GemID, payment.Amount)
                    : new StagixIAPPaymentData(payment.Id ?? "", data == null ? null : new(
                        data.ProductType ?? "", data.ProductSubType ?? "", data.ProductId ?? "", data.Source ?? "", data.Sku ?? "",
                        ToDecimal(data.Price), ToDecimal(data.UsdPrice), data.CurrencyCode ?? "USD"), payment.Amount),
                stored.RewardData)
            {
                TransactionState = Transaction.ParseStringAsTransactionState(stored.TransactionState),
                FailureReason = stored.FailureReason ?? "",
                CreatedAt = SaveDateTimeUtils.ParseStringAsDateTime(stored.CreatedAt),
            };
        }
        catch (Exception exception) when (exception is JsonException or FormatException or ArgumentException)
        {
            Log.Exception(exception, "[PaymentsDataProvider] Could not read a purchase; its data is kept unchanged");
            return null;
        }
    }

    private static Transaction? FromRecord(FirestoreTransaction? stored)
    {
        if (stored is not { Uid.Length: > 0, PaymentData: { } payment })
        {
            Log.Warning($"[PaymentsData] Transaction {stored?.Uid} missing UID or payment data");
            return null;
        }
        if (payment is { Type: not WalletPaymentData.TypeName, IAPData: null })
        {
            Log.Warning("[PaymentsData] IAP payment type but missing IAP data");
            return null;
        }
        // Only accept names, because the text "0" would be parsed as a state that grants the items.
        var state = Enum.GetNames<TransactionState>().Contains(stored.TransactionState)
            ? Enum.Parse<TransactionState>(stored.TransactionState!)
            : (TransactionState?)null;
        if (state == null) Log.Warning($"[PaymentsData] Failed to parse transaction state '{stored.TransactionState}' - defaulting to Failed");
        return new(
            stored.Uid,
            payment.IAPData is not { } data
                ? new WalletPaymentData(payment.Id ?? WalletConst.GemID, payment.Amount)
                : new StagixIAPPaymentData(payment.Id ?? "", new(
                    data.ProductType ?? "", data.ProductSubType ?? "", data.ProductId ?? "", data.Source ?? "", data.Sku ?? "",
                    ToDecimal(data.Price), ToDecimal(data.UsdPrice), data.CurrencyCode ?? "USD"), payment.Amount),
            new(stored.RewardData.ToRewardItem()))
        {
            TransactionState = state ?? TransactionState.Failed,
            FailureReason = stored.FailureReason ?? "",
            CreatedAt = stored.CreatedAt.ToDateTime(),
        };
    }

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
