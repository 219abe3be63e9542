using Newtonsoft.Json;

namespace Varnolo.Players.Wallets.Data;

/// <summary>The wallet of the older saved game: one list, of which only ids, amounts and types are kept. It is for what is counted.</summary>
public sealed class Wallet : IWalletData
{
    public List<WalletItem> Items { get; private set; } = [];

    public static bool ValidateData(Wallet? wallet) => wallet?.Items != null;

    public string Serialize() => JsonConvert.SerializeObject(new Stored([.. Items.Select(static item => new StoredItem(item.Id, item.Amount, item.Type))]));

    /// <summary>Everything comes back as a currency. Some lists name cosmetics too, but have lost which ones those were.</summary>
    public void Deserialize(string text) => Items =
    [
        .. from item in JsonConvert.DeserializeObject<Stored>(text)?.Items ?? []
           where !WalletConst.IsCosmetic(item.Id)
           select new WalletItem(item.Id ?? "", item.Amount, WalletItemType.Currency),
    ];

    private sealed record Stored([property: JsonProperty("items")] StoredItem[]? Items);

    private sealed record StoredItem(string? Id, int Amount, string? Type);
}
