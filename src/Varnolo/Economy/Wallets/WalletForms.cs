using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save.Data;

namespace Varnolo.Economy.Wallets;

/// <summary>
/// Converts the wallet to and from its stored forms. Today, that is a record with one list for each kind of item, which is stored in the cloud and, as text, on
/// this machine. From oldest to newest, players may still have:
/// 1. currencies in their profile, from before the wallet existed;
/// 2. a wallet inside the saved game;
/// 3. a wallet of its own with a single list for all items;
/// 4. today's form.
/// </summary>
internal static class WalletForms
{
    private const int MaxItems = 100;
    private const string Critical = "[WalletDataProvider] CRITICAL: ";

    private static readonly JsonSerializerSettings TextSettings = new() { NullValueHandling = NullValueHandling.Ignore, Formatting = Formatting.Indented };

    public static FirestoreWalletData ToRecord(WalletData wallet) => new()
    {
        CurrencyItems = [.. wallet.CurrencyItems.Select(static item => new FirestoreCurrencyWalletItem
        {
            Id = item.Id,
            Amount = item.Amount,
            Type = item.Type,
        })],
        CosmeticItems = [.. wallet.CosmeticItems.Select(static item => new FirestoreCosmeticWalletItem
        {
            Id = item.Id,
            Amount = item.Amount,
            Type = item.Type,
            CollectiblesInWallet = [.. item.CollectiblesInWallet.Select(static collectible => new FirestoreCollectible
            {
                Id = collectible.Id,
                IsUnlocked = collectible.IsUnlocked,
                IsEquipped = collectible.IsEquipped,
                IsViewed = collectible.IsViewed,
            })],
        })],
        WalletItems = [.. wallet.GenericItems.Select(static item => new FirestoreWalletItem { Id = item.Id, Amount = item.Amount, Type = item.Type })],
    };

    public static string ToText(WalletData wallet)
    {
        var record = ToRecord(wallet);
        CheckCount("CurrencyItems", record.CurrencyItems.Count);
        CheckCount("CosmeticItems", record.CosmeticItems.Count);
        CheckCount("WalletItems", record.WalletItems.Count);
        return JsonConvert.SerializeObject(record, TextSettings);

        static void CheckCount(string name, int count)
        {
            if (count <= MaxItems) return;
            var problem = $"{name} has suspicious count: {count}";
            Log.Error($"{Critical}Serialization data validation failed: {problem}");
            throw new InvalidOperationException(problem);
        }
    }

    /// <summary>Reads the wallet from the text on this machine. Throws if anything in it is invalid.</summary>
    public static WalletData FromText(string text)
    {
        if (string.IsNullOrEmpty(text)) throw LogAndCreateException("Empty wallet data - this should not happen for existing players");
        var record = Parse(text);
        // Without any items, both forms give the same empty wallet.
        var hasSingleList = record.CurrencyItems is null or [] && record.CosmeticItems is null or [];
        var wallet = hasSingleList ? FromSingleList(record) : FromListsByKind(record);
        if (!IsValid(wallet, "Deserialization")) throw LogAndCreateException("Wallet data validation failed - corrupted save data detected");
        return wallet;
    }

    /// <summary>Reads the wallet from a cloud record, and skips invalid items. If the rest is invalid too, <paramref name="reason"/> says why.</summary>
    public static bool TryReadRecord(FirestoreWalletData record, [NotNullWhen(true)] out WalletData? wallet, out string reason)
    {
        wallet = new();
        reason = "";
        foreach (var item in record.CurrencyItems ?? [])
            if (IsValidItem(item, "currency")) wallet.AddWalletItem(new CurrencyWallet(item.Id!, item.Amount, item.Type ?? WalletItemType.Currency));
        foreach (var item in record.CosmeticItems ?? [])
        {
            if (!HasId(item))
            {
                Log.Error($"{Critical}Invalid cosmetic item in Firestore data: null or missing Id");
                continue;
            }
            var collectibles = (item.CollectiblesInWallet ?? []).Where(static collectible => !string.IsNullOrEmpty(collectible?.Id))
                .Select(static collectible => ToCollectible(collectible, collectible.Id!));
            wallet.AddWalletItem(new CosmeticWallet(item.Id!, item.Amount, item.Type ?? WalletItemType.Cosmetic, [.. collectibles]));
        }
        foreach (var item in record.WalletItems ?? [])
        {
            if (!IsValidItem(item, "generic")) continue;
            // Gems and coins may be listed here, too. Those among the currencies take precedence.
            var isCurrency = item.Id is WalletConst.GemID or WalletConst.CoinID;
            if (!isCurrency) wallet.AddWalletItem(new WalletItem(item.Id!, item.Amount, item.Type ?? WalletItemType.Generic));
            else if (!wallet.CurrencyItems.Exists(currency => currency.Id == item.Id)) wallet.AddWalletItem(new CurrencyWallet(item.Id!, item.Amount));
        }
        if (IsValid(wallet, "Cloud Conversion")) return true;

        reason = $"{Critical}Cloud wallet data validation failed";
        Log.Error(reason);
        wallet = null;
        return false;
    }

    /// <summary>
    /// Reads the currencies from a saved game that contains a wallet, a profile with currencies, or both. The wallet's amounts take precedence.
    /// Throws if the text is invalid.
    /// </summary>
    public static WalletData FromOlderSave(string text)
    {
        var wallet = new WalletData();
        var save = JObject.Parse(text);
        foreach (var item in ReadWalletInSave((string?)save["wallet"]))
        {
            if (!IsValidItem(item, "older") || WalletConst.IsCosmetic(item.Id)) continue;
            var type = string.IsNullOrEmpty(item.Type) ? WalletItemType.Currency : item.Type;
            AddIfMissing(new CurrencyWallet(item.Id!, item.Amount, type));
        }
        var profile = SavedRecord.Read<ProfileWithCurrencies>((string?)save["playerProfile"]);
        foreach (var (id, amount) in (profile?.Currencies ?? []).OfType<SerializedCurrency>())
        {
            var walletId = id switch
            {
                "jewel" => WalletConst.GemID,
                "coin" => WalletConst.CoinID,
                _ => null,
            };
            if (walletId == null) continue;
            var wholeAmount = (int)Math.Clamp(amount, 0, int.MaxValue);
            AddIfMissing(new CurrencyWallet(walletId, wholeAmount));
        }
        return wallet;

        void AddIfMissing(CurrencyWallet item)
        {
            if (!wallet.CurrencyItems.Exists(currency => currency.Id == item.Id)) wallet.AddWalletItem(item);
        }
    }

    private static FirestoreWalletItem[] ReadWalletInSave(string? text)
    {
        if (string.IsNullOrEmpty(text)) return [];
        return JObject.Parse(text)["items"]?.ToObject<FirestoreWalletItem[]>() ?? [];
    }

    private sealed record ProfileWithCurrencies([property: JsonProperty("currencies")] SerializedCurrency[]? Currencies);

    /// <summary>Parses the text, whether it has a single list or one for each kind.</summary>
    private static FirestoreWalletData Parse(string text)
    {
        try
        {
            return JsonConvert.DeserializeObject<FirestoreWalletData>(text) ?? throw new JsonException("data is null");
        }
        catch (JsonException exception)
        {
            throw LogAndCreateException($"All JSON deserialization methods failed - {exception.Message}");
        }
    }

    /// <summary>Reads the older form with a single list, in which all items are currencies.</summary>
    private static WalletData FromSingleList(FirestoreWalletData record) =>
        new([.. (record.WalletItems ?? []).Where(HasId).Select(static item => new CurrencyWallet(item.Id!, item.Amount))]);

    /// <summary>Reads today's form. Throws if a currency or cosmetic item has no ID, but skips generic items without one.</summary>
    private static WalletData FromListsByKind(FirestoreWalletData record)
    {
        var wallet = new WalletData();
        foreach (var (index, item) in (record.CurrencyItems ?? []).Index())
        {
            RequireId(item.Id, $"Currency item {index}");
            wallet.CurrencyItems.Add(new(item.Id, item.Amount, item.Type ?? WalletItemType.Currency));
        }
        foreach (var (index, item) in (record.CosmeticItems ?? []).Index())
        {
            RequireId(item.Id, $"Cosmetic item {index}");
            var cosmetics = new CosmeticWallet(item.Id, item.Amount, item.Type ?? WalletItemType.Cosmetic, []);
            foreach (var (position, collectible) in (item.CollectiblesInWallet ?? []).Index())
            {
                RequireId(collectible.Id, $"Collectible {position} in {item.Id}");
                cosmetics.CollectiblesInWallet.Add(ToCollectible(collectible, collectible.Id));
            }
            wallet.CosmeticItems.Add(cosmetics);
        }
        foreach (var item in (record.WalletItems ?? []).Where(HasId))
            wallet.GenericItems.Add(new(item.Id!, item.Amount, item.Type ?? WalletItemType.Generic));
        return wallet;
    }

    private static void RequireId([NotNull] string? id, string description)
    {
        if (string.IsNullOrEmpty(id)) throw LogAndCreateException($"Error deserializing new format: {description} has null or empty Id");
    }

    private static CosmeticCollectible ToCollectible(FirestoreCollectible stored, string id) => new(id, stored.IsUnlocked, stored.IsEquipped, stored.IsViewed);

    private static bool HasId(FirestoreWalletItem? item) => !string.IsNullOrEmpty(item?.Id);

    private static bool IsValidItem([NotNullWhen(true)] FirestoreWalletItem? item, string kind)
    {
        if (HasId(item) && item!.Amount >= 0) return true;
        Log.Error($"{Critical}Invalid {kind} item in Firestore data: Id={item?.Id}, Amount={item?.Amount}");
        return false;
    }

    private static bool IsValid(WalletData wallet, string operation)
    {
        var fault = FindFault(wallet);
        if (fault != null) Log.Error($"[WalletDataProvider] {operation}: {fault}");
        return fault == null;
    }

    /// <summary>Returns what is wrong with the wallet, or null if it is valid.</summary>
    private static string? FindFault(WalletData wallet)
    {
        var ids = new HashSet<string>();
        foreach (var item in wallet.GetAllWalletItems())
        {
            if (item.Amount < 0) return $"Found wallet item with negative amount: {item.Id} = {item.Amount}";
            if (!ids.Add(item.Id)) return $"Duplicate wallet item ID found: {item.Id}";
        }
        return null;
    }

    private static InvalidOperationException LogAndCreateException(string reason)
    {
        Log.Error(Critical + reason);
        return new InvalidOperationException(Critical + reason);
    }
}
