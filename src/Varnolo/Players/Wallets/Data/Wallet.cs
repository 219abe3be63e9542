using Newtonsoft.Json;

namespace Varnolo.Players.Wallets.Data;

/// <summary>The wallet in older saves: a single list of items with a count. Only IDs, amounts and types are stored.</summary>
public sealed class Wallet : IWalletData
{
    public List<WalletItem> Items { get; private set; } = [];

    public static bool ValidateData(Wallet? wallet) => wallet?.Items != null;

    public string Serialize() => JsonConvert.SerializeObject(new Stored([.. Items.Select(static item => new StoredItem(item.Id, item.Amount, item.Type))]));

    /// <summary>Loads the items with a count. Skips cosmetics, because the text doesn't say which ones the player owns.</summary>
    public void Deserialize(string text) => Items =
    [
        .. from item in JsonConvert.DeserializeObject<Stored>(text)?.Items ?? []
           where !WalletConst.IsCosmetic(item.Id)
           select new WalletItem(item.Id ?? "", item.Amount, WalletItemType.Currency),
    ];

    private sealed record Stored([property: JsonProperty("items")] StoredItem[]? Items);

    private sealed record StoredItem(string? Id, int Amount, string? Type);
}
