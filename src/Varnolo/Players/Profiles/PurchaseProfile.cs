/*
 * Keeps a list of purchases in memory and converts it to and from a JSON form in which dates are
 * text. Callers work with the public list, while Json.NET sees only the private one, because
 * members must opt in. The serialization callbacks copy between the two, so the private list can
 * be out of date between saves.
 */
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Varnolo.Save;

namespace Varnolo.Players.Profiles;

/// <summary>The player's purchases for real money, as recorded in the older save.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class PurchaseProfile
{
    [JsonProperty("purchaseHistory")] private List<SerializePurchaseSaveData> _stored = [];

    public List<PurchaseSaveData> PurchaseHistory { get; } = [];

    public int TotalPurchaseCount => PurchaseHistory.Count;

    public void AddPurchase(PurchaseSaveData purchase) => PurchaseHistory.Add(purchase);

    /// <summary>
    /// Json.NET calls this just before writing the object. Without it, purchases added since the
    /// last load or save would be missing from the JSON.
    /// </summary>
    [OnSerializing]
    private void Store(StreamingContext context) => _stored = PurchaseHistory.ConvertAll(ToStored);

    [OnDeserialized]
    private void Restore(StreamingContext context)
    {
        // The list may already hold purchases if JSON is loaded into an existing object; they
        // would otherwise stay beside the loaded ones.
        PurchaseHistory.Clear();
        PurchaseHistory.AddRange(_stored.Select(FromStored));
    }

    private static SerializePurchaseSaveData ToStored(PurchaseSaveData purchase)
    {
        var date = purchase.DateOfPurchase == null ? "" : SaveDateTimeUtils.ToText(purchase.DateOfPurchase.Value);
        // Several neighbouring arguments are strings, so the compiler wouldn't notice if two were
        // swapped.
        return new SerializePurchaseSaveData(
            purchase.ProductType, purchase.PurchaseId, purchase.Source, purchase.Sku, purchase.Price, purchase.USDPrice, purchase.CurrencyCode, date);
    }

    private static PurchaseSaveData FromStored(SerializePurchaseSaveData stored)
    {
        var date = SaveDateTimeUtils.ParseStringAsDateTime(stored.DateOfPurchase);
        // DateTime.MinValue counts as no date and is returned as null, not as a purchase in year
        // 1.
        var hasDate = date > DateTime.MinValue;
        return new PurchaseSaveData(
            stored.ProductType, stored.PurchaseId, stored.Source, stored.Sku, stored.Price, stored.USDPrice, stored.CurrencyCode, hasDate ? date : null);
    }

    /// <summary>A purchase as it is saved, with the date as text.</summary>
    private sealed record SerializePurchaseSaveData(
        string? ProductType, string? PurchaseId, string? Source, string? Sku, double Price, double USDPrice, string? CurrencyCode, string? DateOfPurchase);
}

/// <param name="PurchaseId">The ID of the offer or of its variant.</param>
/// <param name="DateOfPurchase">In UTC.</param>
public sealed record PurchaseSaveData(
    string? ProductType, string? PurchaseId, string? Source, string? Sku, double Price, double USDPrice, string? CurrencyCode, DateTime? DateOfPurchase);
