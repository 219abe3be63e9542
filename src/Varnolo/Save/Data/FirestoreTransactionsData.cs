using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>The log of purchases, as stored in the cloud.</summary>
public sealed class FirestoreTransactionsData
{
    public List<FirestoreTransaction>? Transactions { get; set; }

    /// <summary>How many completed purchases of each product type have been dropped from the list.</summary>
    public List<FirestorePurchaseCount>? Counts { get; set; }

    /// <summary>The keys of prizes in gems or coins that the player has already received, so that they aren't granted twice.</summary>
    public List<string>? Claims { get; set; }

    /// <summary>Whether the latest purchase is the last one in the list. False in saves from earlier versions of the game.</summary>
    public bool IsInOrder { get; set; }
}

/// <summary>How often a product type was bought, as stored in the cloud.</summary>
public sealed class FirestorePurchaseCount
{
    /// <summary>The type of the product. Empty for payments from the wallet.</summary>
    public string? ProductType { get; set; }

    public string? ProductSubType { get; set; }
    public int Count { get; set; }
}

/// <summary>A purchase, as stored in the cloud.</summary>
public sealed class FirestoreTransaction
{
    public string? Uid { get; set; }
    public string? FailureReason { get; set; }

    /// <summary>"RewardPending", "Failed", "Complete" or "PaymentPending".</summary>
    public string? TransactionState { get; set; }

    public FirestorePaymentData? PaymentData { get; set; }
    public List<FirestoreRewardItem>? RewardData { get; set; }
    public Timestamp CreatedAt { get; set; }
}

/// <summary>How a purchase was paid for, as stored in the cloud.</summary>
public sealed class FirestorePaymentData
{
    /// <summary>The currency, if the player paid from the wallet.</summary>
    public string? Id { get; set; }

    public int Amount { get; set; }

    /// <summary>"IAP" for a purchase in the store, otherwise "Wallet".</summary>
    public string? Type { get; set; }

    public FirestoreIAPData? IAPData { get; set; }
}

/// <summary>A payment with real money, as stored in the cloud and in the local save.</summary>
public sealed class FirestoreIAPData
{
    public string? ProductType { get; set; }
    public string? ProductSubType { get; set; }
    public string? ProductId { get; set; }
    public string? Source { get; set; }
    public string? Sku { get; set; }

    /// <summary>The price in the currency of <see cref="CurrencyCode"/>.</summary>
    public double Price { get; set; }

    public double UsdPrice { get; set; }
    public string? CurrencyCode { get; set; }
}

/// <summary>An item that the player received for a purchase, as stored in the cloud.</summary>
public sealed class FirestoreRewardItem
{
    /// <summary>"gem", "coin", "boost", "Cosmetic", "EndGameOffer", "Lives", "InfiniteLives", "NoAds" or "None".</summary>
    public string? RewardItemType { get; set; }

    public string? Id { get; set; }
    public int Amount { get; set; }
    public string? Rarity { get; set; }
    public bool IsNewReward { get; set; }
    public bool IsOwnedCosmetic { get; set; }
}
