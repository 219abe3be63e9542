namespace Varnolo.Save.Data;

public sealed class FirestoreWalletData
{
    public List<FirestoreCurrencyWalletItem> CurrencyItems { get; set; } = [];
    public List<FirestoreCosmeticWalletItem> CosmeticItems { get; set; } = [];
    public List<FirestoreWalletItem> WalletItems { get; set; } = [];
}

public class FirestoreWalletItem
{
    public string? Id { get; set; }
    public int Amount { get; set; }

    /// <summary>"currency", "cosmetic" or the item's own type.</summary>
    public string? Type { get; set; }
}

public sealed class FirestoreCurrencyWalletItem : FirestoreWalletItem;

public sealed class FirestoreCosmeticWalletItem : FirestoreWalletItem
{
    // Texts have it behind what every item has.
    [Newtonsoft.Json.JsonProperty(Order = 1)] public List<FirestoreCollectible> CollectiblesInWallet { get; set; } = [];
}

public sealed class FirestoreCollectible
{
    public string? Id { get; set; }
    public bool IsUnlocked { get; set; }
    public bool IsEquipped { get; set; }
    public bool IsViewed { get; set; }
}
