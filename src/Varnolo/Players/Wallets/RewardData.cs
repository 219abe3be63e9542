namespace Varnolo.Players.Wallets;

/// <summary>The types of a <see cref="RewardItem"/>.</summary>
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

/// <summary>A single reward from a purchase, a chest, an event or an advert.</summary>
/// <param name="rewardItemType">
/// One of <see cref="RewardItemType"/>. Gems and coins are added to the wallet. Other types have their own handlers.
/// </param>
/// <param name="id">The ID of the wallet item, boost or cosmetic. For other rewards, the same as the type.</param>
/// <param name="amount">The number of items, minutes of infinite lives, or days without adverts.</param>
/// <param name="rarity">The rarity to display, or "ad" for a reward from an advert.</param>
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

/// <summary>All rewards of a transaction, chest or event.</summary>
public sealed class RewardData(List<RewardItem> rewardItems)
{
    public RewardData() : this([]) { }

    public List<RewardItem> RewardItems { get; set; } = rewardItems;
}
