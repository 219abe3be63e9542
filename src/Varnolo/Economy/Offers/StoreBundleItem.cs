using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Economy.Offers;

public enum StoreBundleItemType { Life = 0, Currency = 1, PowerUp = 2, Customization = 3, InfiniteLife = 4 }

/// <summary>An item in a bundle, as specified in tables.</summary>
/// <param name="Subtype">The id of the currency or cosmetic, or of the boost, which can be "random". Tables can omit it for lives.</param>
/// <param name="Amount">In minutes for infinite lives.</param>
public readonly record struct StoreBundleItem(StoreBundleItemType Type, string Subtype, int Amount) : IValidatedConfigData
{
    public string Subtype { get => field ?? ""; init; } = Subtype;

    public bool ValidateData() => Type switch
    {
        // Players get one cosmetic, whatever the amount.
        StoreBundleItemType.Customization => true,
        StoreBundleItemType.PowerUp => Subtype != "" && Amount > 0,
        _ => Amount > 0,
    };

    /// <summary>Returns the widget that shows the item's picture and amount.</summary>
    public Reward ToItemDisplayData(SpriteRepository sprites)
    {
        var reward = ToRewardItem();
        var picture = reward == null ? null : sprites.GetSprite(reward);
        return new Reward(picture ?? MenuIcons.Mystery, Type == StoreBundleItemType.InfiniteLife ? Phrases.TimeShortMinutes(Amount) : Amount);
    }

    public override string ToString() => $"{Type} {Subtype} {Amount}";

    /// <summary>Returns what the player gets for this item. In rewards, boosts have another id than in the tables, and the id of lives is their type.</summary>
    public RewardItem? ToRewardItem() => Type switch
    {
        StoreBundleItemType.Life => new(RewardItemType.Lives, id: RewardItemType.Lives, Amount, rarity: "uncommon"),
        StoreBundleItemType.Currency when Subtype == "jewel" => new(RewardItemType.Gem, id: WalletConst.GemID, Amount, rarity: "common"),
        StoreBundleItemType.Currency => new(RewardItemType.Coin, id: WalletConst.CoinID, Amount, rarity: "common"),
        StoreBundleItemType.PowerUp => new(RewardItemType.Boost, id: BoostKind.WareIdOf(Subtype), Amount, rarity: "uncommon"),
        StoreBundleItemType.Customization => new(RewardItemType.Cosmetic, id: Subtype, Amount, rarity: "uncommon"),
        StoreBundleItemType.InfiniteLife => new(RewardItemType.InfiniteLives, id: RewardItemType.InfiniteLives, Amount, rarity: "epic"),
        _ => null,
    };
}
