using System.Globalization;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Economy.Offers;

public enum StoreBundleItemType { Life = 0, Currency = 1, PowerUp = 2, Customization = 3, InfiniteLife = 4 }

/// <summary>One thing in a bundle, as tables name it.</summary>
/// <param name="Subtype">The currency, the boost or "random", or the cosmetic.</param>
/// <param name="Amount">Minutes for infinite lives.</param>
public readonly record struct StoreBundleItem(StoreBundleItemType Type, string Subtype, int Amount)
{
    public string GetAmount() => Type switch
    {
        StoreBundleItemType.InfiniteLife => $"{Amount.ToString(CultureInfo.InvariantCulture)} min",
        >= StoreBundleItemType.Life and <= StoreBundleItemType.Customization => Amount.ToString(CultureInfo.InvariantCulture),
        _ => throw new ArgumentOutOfRangeException(nameof(Type), Type, "Nobody sells this"),
    };

    public Reward ToItemDisplayData(SpriteRepository sprites) => new(
        (ToReward() is { } reward ? sprites.GetSprite(reward) : null) ?? Signs.Mystery,
        Type == StoreBundleItemType.InfiniteLife ? Phrases.TimeShortMinutes(Amount) : Amount);

    public override string ToString() => $"{Type} {Subtype} {Amount}";

    /// <summary>What it grants. Tables name the boost, rewards the ware that it is counted as.</summary>
    public RewardItem? ToReward() => Type switch
    {
        StoreBundleItemType.Life => new(RewardItemType.Lives, RewardItemType.Lives, Amount, "uncommon"),
        StoreBundleItemType.Currency when Subtype == "jewel" => new(RewardItemType.Gem, WalletConst.GemID, Amount, "common"),
        StoreBundleItemType.Currency => new(RewardItemType.Coin, WalletConst.CoinID, Amount, "common"),
        StoreBundleItemType.PowerUp => new(RewardItemType.Boost, BoostKind.WareIdOf(Subtype), Amount, "uncommon"),
        StoreBundleItemType.Customization => new(RewardItemType.Cosmetic, Subtype, Amount, "uncommon"),
        StoreBundleItemType.InfiniteLife => new(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, Amount, "epic"),
        _ => null,
    };
}
