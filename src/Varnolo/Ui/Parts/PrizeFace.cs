using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>How a prize is displayed: its picture and amount, its name, and its rarity.</summary>
public sealed record PrizeFace(Reward Reward, CombinedText Name, RarityLook Rarity)
{
    /// <summary>Whether the prize is an item that the player doesn't own yet.</summary>
    public bool IsNew { get; init; }

    /// <summary>What the player receives instead if they already own the prize. Null if they don't.</summary>
    public PrizeFace? CashedIn { get; init; }

    public static PrizeFace Of(Prize prize, Rarity rarity = default)
    {
        var (reward, name) = Describe(prize);
        return new(reward, name.ToUpper(), Rarities.Graphics(rarity));
    }

    private static (Reward, CombinedText) Describe(Prize prize) => prize.PrizeType switch
    {
        Prize.Type.Currency when prize.CurrencyAmount is { Currency: { } currency } amount =>
            (new(currency.GetInfo<Sprite>("Icon") ?? GemArt.Gem, Phrases.NumberPlus(amount.IntValue)), currency.ID is "jewel" or "gem" ? Phrases.PrizeGems
                : currency.ID == "coin" ? Phrases.PrizeCoins
                : CombinedText.FromTable(currency.PluralDescriptor)),
        Prize.Type.Powerup => (new(prize.Powerup!.Image ?? MenuIcons.Mystery), BoostKind.NameOf(prize.Powerup.PowerupName)),
        Prize.Type.Ware => (new(prize.Ware!.Image ?? BoostArt.Tile(ColorScheme.Lilac, MenuIcons.Style)), BoostKind.NameOf(prize.Ware.Name)),
        Prize.Type.MultiWare => (
            new(prize.MultiWare.Ware!.Image ?? MenuIcons.Mystery, Numbers.Times(prize.MultiWare.Amount)), BoostKind.NameOf(prize.MultiWare.Ware.Name)),
        Prize.Type.Life => (Reward.Lives(prize.Lives), Phrases.PrizeLives(prize.Lives)),
        Prize.Type.InfiniteLives => (new(TreasureArt.EndlessHeart, Numbers.WriteLength(prize.InfiniteLivesDuration)), Phrases.PrizeFreeLives),
        _ => (new(GemArt.Gem, Phrases.NumberPlus(prize.WalletItem?.Amount ?? 0)), Phrases.PrizeGems),
    };

    /// <summary>Returns the picture and amount of one item from a purchase.</summary>
    public static Reward GetReward(RewardItem item, SpriteRepository? sprites)
    {
        if (item.RewardItemType == RewardItemType.Boost && BoostKind.Find(item.Id) is { } boost) return GetReward(boost, item.Amount);
        return new(sprites?.GetSprite(item) ?? MenuIcons.Mystery, item.RewardItemType switch
        {
            RewardItemType.Gem or RewardItemType.Coin => Numbers.Write(item.Amount),
            RewardItemType.InfiniteLives => Numbers.WriteLength(TimeSpan.FromMinutes(item.Amount)),
            RewardItemType.NoAds => Phrases.TimeDays(item.Amount),
            RewardItemType.Cosmetic => CombinedText.Empty,
            _ => Numbers.Times(item.Amount),
        });
    }

    /// <summary>Returns the picture and amount of a boost. Includes its name, because the player may not know all boosts yet.</summary>
    public static Reward GetReward(BoostKind boost, int amount) => new(boost.Tile, boost.Title) { Count = amount };
}
