using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Players.Mercantile;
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

    private static (Reward Reward, CombinedText Name) Describe(Prize prize)
    {
        switch (prize.PrizeType)
        {
            case Prize.Type.Currency when prize.CurrencyAmount is { Currency: { } currency } amount:
                return (new Reward(currency.Icon ?? GemArt.Gem, Phrases.NumberPlus(amount.IntValue)), GetName(currency));
            case Prize.Type.Powerup:
                return (new Reward(prize.Powerup!.Image ?? MenuIcons.Mystery), BoostKind.NameOf(prize.Powerup.PowerupName));
            case Prize.Type.Ware:
                return (new Reward(prize.Ware!.Image ?? BoostArt.Tile(ColorScheme.Lilac, MenuIcons.Style)), BoostKind.NameOf(prize.Ware.Name));
            case Prize.Type.MultiWare:
                var ware = prize.MultiWare.Ware!;
                return (new Reward(ware.Image ?? MenuIcons.Mystery, Numbers.Times(prize.MultiWare.Amount)), BoostKind.NameOf(ware.Name));
            case Prize.Type.Life:
                return (Reward.Lives(prize.Lives), Phrases.PrizeLives(prize.Lives));
            case Prize.Type.InfiniteLives:
                return (new Reward(TreasureArt.EndlessHeart, Numbers.WriteLength(prize.InfiniteLivesDuration)), Phrases.PrizeFreeLives);
            default:
                return (new Reward(GemArt.Gem, Phrases.NumberPlus(prize.WalletItem?.Amount ?? 0)), Phrases.PrizeGems);
        }
    }

    private static CombinedText GetName(Currency currency) => currency.ID switch
    {
        "jewel" or "gem" => Phrases.PrizeGems,
        "coin" => Phrases.PrizeCoins,
        _ => CombinedText.FromTable(currency.PluralDescriptor),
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
