using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>Stored in the cloud: the log of purchases.</summary>
public sealed class FirestoreTransactionsData
{
    public List<FirestoreTransaction>? Transactions { get; set; }

    /// <summary>The number of completed purchases that are no longer in the list.</summary>
    public List<FirestorePurchaseCount>? Counts { get; set; }

    /// <summary>The keys under which gems and coins were granted.</summary>
    public List<string>? Claims { get; set; }
}

/// <summary>Stored in the cloud: how often something was bought.</summary>
public sealed class FirestorePurchaseCount
{
    /// <summary>Empty for payments out of the wallet.</summary>
    public string? ProductType { get; set; }

    public string? ProductSubType { get; set; }
    public int Count { get; set; }
}

/// <summary>Stored in the cloud: one purchase.</summary>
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

/// <summary>Stored in the cloud: how a purchase was paid.</summary>
public sealed class FirestorePaymentData
{
    /// <summary>For a payment out of the wallet, the currency paid with.</summary>
    public string? Id { get; set; }

    public int Amount { get; set; }

    /// <summary>"IAP" for a purchase in the store, otherwise "Wallet".</summary>
    public string? Type { get; set; }

    public FirestoreIAPData? IAPData { get; set; }
}

/// <summary>Stored in the cloud: a payment in the store.</summary>
public sealed class FirestoreIAPData
{
    public string? ProductType { get; set; }
    public string? ProductSubType { get; set; }
    public string? ProductId { get; set; }
    public string? Source { get; set; }
    public string? Sku { get; set; }

    /// <summary>In the currency of <see cref="CurrencyCode"/>.</summary>
    public double Price { get; set; }

    public double UsdPrice { get; set; }
    public string? CurrencyCode { get; set; }
}

/// <summary>Stored in the cloud: an item that the player received for a purchase.</summary>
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
