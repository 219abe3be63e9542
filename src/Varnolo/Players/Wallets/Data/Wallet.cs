using Newtonsoft.Json;

namespace Varnolo.Players.Wallets.Data;

/// <summary>The wallet of the older saved game: one list, of which only ids, amounts and types are kept.</summary>
public sealed class Wallet : IWalletData
{
    public List<WalletItem> Items { get; private set; } = [];

    public static bool ValidateData(Wallet? wallet) => wallet?.Items != null;

    public string Serialize() => JsonConvert.SerializeObject(new Stored([.. Items.Select(static item => new StoredItem(item.Id, item.Amount, item.Type))]));

    /// <summary>Everything comes back as a currency.</summary>
    public void Deserialize(string text) => Items =
        [.. (JsonConvert.DeserializeObject<Stored>(text)?.Items ?? []).Select(static item => new WalletItem(
            item.Id ?? "", item.Amount, WalletItemType.Currency))];

    private sealed record Stored([property: JsonProperty("items")] StoredItem[]? Items);

    private sealed record StoredItem(string? Id, int Amount, string? Type);
}
