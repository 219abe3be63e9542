using Newtonsoft.Json;

namespace Varnolo.Save.Data;

/// <summary>Stored in the cloud: the wallet.</summary>
public sealed class FirestoreWalletData
{
    public List<FirestoreCurrencyWalletItem> CurrencyItems { get; set; } = [];
    public List<FirestoreCosmeticWalletItem> CosmeticItems { get; set; } = [];
    public List<FirestoreWalletItem> WalletItems { get; set; } = [];
}

/// <summary>Stored in the cloud: an item in the wallet.</summary>
public class FirestoreWalletItem
{
    public string? Id { get; set; }
    public int Amount { get; set; }

    /// <summary>"currency", "cosmetic" or the item's own type.</summary>
    public string? Type { get; set; }
}

/// <summary>Stored in the cloud: an amount of a currency.</summary>
public sealed class FirestoreCurrencyWalletItem : FirestoreWalletItem;

/// <summary>Stored in the cloud: a look that the player owns.</summary>
public sealed class FirestoreCosmeticWalletItem : FirestoreWalletItem
{
    // In JSON, this comes after the properties that every item has.
    [JsonProperty(Order = 1)] public List<FirestoreCollectible> CollectiblesInWallet { get; set; } = [];
}

/// <summary>Stored in the cloud: a collectible.</summary>
public sealed class FirestoreCollectible
{
    public string? Id { get; set; }
    public bool IsUnlocked { get; set; }
    public bool IsEquipped { get; set; }
    public bool IsViewed { get; set; }
}
