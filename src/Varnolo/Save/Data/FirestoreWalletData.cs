using Newtonsoft.Json;

namespace Varnolo.Save.Data;

/// <summary>The wallet as stored in the cloud.</summary>
public sealed class FirestoreWalletData
{
    public List<FirestoreCurrencyWalletItem> CurrencyItems { get; set; } = [];
    public List<FirestoreCosmeticWalletItem> CosmeticItems { get; set; } = [];
    public List<FirestoreWalletItem> WalletItems { get; set; } = [];
}

/// <summary>A wallet item as stored in the cloud.</summary>
public class FirestoreWalletItem
{
    public string? Id { get; set; }
    public int Amount { get; set; }

    /// <summary>"currency", "cosmetic" or the item's own type.</summary>
    public string? Type { get; set; }
}

/// <summary>An amount of a currency, as stored in the cloud.</summary>
public sealed class FirestoreCurrencyWalletItem : FirestoreWalletItem;

/// <summary>The cosmetics of one kind, as stored in the cloud.</summary>
public sealed class FirestoreCosmeticWalletItem : FirestoreWalletItem
{
    // Written after the properties that all items have.
    [JsonProperty(Order = 1)] public List<FirestoreCollectible> CollectiblesInWallet { get; set; } = [];
}

/// <summary>A collectible as stored in the cloud.</summary>
public sealed class FirestoreCollectible
{
    public string? Id { get; set; }
    public bool IsUnlocked { get; set; }
    public bool IsEquipped { get; set; }
    public bool IsViewed { get; set; }
}
