namespace Varnolo.Players.Wallets;

/// <summary>What a <see cref="RewardItem"/> is about.</summary>
public static class RewardItemType
{
    public const string Gem = "gem";
    public const string Coin = "coin";
    public const string Boost = "boost";
    public const string Lives = "Lives";
    public const string InfiniteLives = "InfiniteLives";
    public const string Cosmetic = "Cosmetic";
    public const string NoAds = "NoAds";
    public const string EndGameOffer = "EndGameOffer";
    public const string None = "None";
}

/// <summary>One thing that is granted, by a purchase, a chest, an event or an advert.</summary>
/// <param name="rewardItemType">One of <see cref="RewardItemType"/>. Gems and coins go into the wallet, the rest to handlers of their own.</param>
/// <param name="id">What exactly: a wallet id, a boost, a cosmetic, or the type again.</param>
/// <param name="amount">A count; minutes of infinite lives; days without adverts.</param>
/// <param name="rarity">How precious it looks, "ad" for what an advert pays.</param>
public sealed class RewardItem(string rewardItemType, string id, int amount, string rarity = "ad")
{
    public RewardItem() : this("", "", 0, "") { }

    public string RewardItemType { get; set; } = rewardItemType;
    public string Id { get; set; } = id;
    public int Amount { get; set; } = amount;
    public string Rarity { get; set; } = rarity;
    public bool IsNewReward { get; set; }
    public bool IsOwnedCosmetic { get; set; }

    public override string ToString() => $"{RewardItemType} {Id} {Amount} {Rarity}";
}

/// <summary>All that one transaction, chest or event grants.</summary>
public sealed class RewardData(List<RewardItem> rewardItems)
{
    public RewardData() : this([]) { }

    public List<RewardItem> RewardItems { get; set; } = rewardItems;
}
