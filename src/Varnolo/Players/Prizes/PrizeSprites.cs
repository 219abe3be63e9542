using Stagix;
using Varnolo.Config;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.Prizes;

/// <summary>Finds the images for everything that a player can receive.</summary>
public static class PrizeSprites
{
    /// <summary>Returns the image for a reward. Types without their own image use the one for mystery prizes.</summary>
    public static Sprite? GetSprite(this SpriteRepository sprites, RewardItem reward) => reward.RewardItemType switch
    {
        RewardItemType.Gem or RewardItemType.Coin => sprites.TryGetSprite(GetCurrencyName(reward.Id)),
        RewardItemType.Boost => sprites.GetBoosterByName(BoostKind.Find(reward.Id)?.PowerupId ?? "boost_random"),
        RewardItemType.Lives => sprites.TryGetSprite("life"),
        RewardItemType.InfiniteLives => sprites.TryGetSprite(WalletConst.InfiniteLivesID),
        RewardItemType.Cosmetic => sprites.TryGetSprite("looks"),
        RewardItemType.NoAds => sprites.TryGetSprite(WalletConst.NoAdsID),
        _ => sprites.TryGetSprite("mystery_prize"),
    };

    /// <param name="name">The name of the currency or boost in the tables.</param>
    public static Sprite? GetIconFor(this SpriteRepository sprites, Prize.Type type, string name) =>
        sprites.GetSprite(new(GetRewardType(type), name, 1));

    /// <summary>Returns the name of a currency's image. Gems are called jewels there.</summary>
    private static string GetCurrencyName(string id) => id == WalletConst.GemID ? "jewel" : id.ToLowerInvariant();

    /// <summary>Returns the reward type for which <see cref="GetSprite"/> finds the image of a prize type.</summary>
    private static string GetRewardType(Prize.Type type) => type switch
    {
        // This is right for coins too, because the images of currencies are found by name.
        Prize.Type.Currency => RewardItemType.Gem,
        Prize.Type.Ware => RewardItemType.Cosmetic,
        Prize.Type.MultiWare => RewardItemType.Boost,
        Prize.Type.Life => RewardItemType.Lives,
        Prize.Type.InfiniteLives => RewardItemType.InfiniteLives,
        _ => RewardItemType.None,
    };
}
