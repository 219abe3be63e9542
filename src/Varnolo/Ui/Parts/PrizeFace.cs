using Stagix;
using Varnolo.Art;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>How a prize is shown: its picture and amount, its name, and how rare it is.</summary>
public sealed record PrizeFace(Reward Reward, string Name, RarityLook Rarity)
{
    /// <summary>The player has none of it yet.</summary>
    public bool IsNew { get; init; }

    /// <summary>What it turns into, because the player owns it already.</summary>
    public PrizeFace? CashedIn { get; init; }

    public static PrizeFace Of(Prize prize, Rarity rarity = default)
    {
        var (reward, name) = Describe(prize);
        return new(reward, name.ToUpperInvariant(), Rarities.Graphics(rarity));
    }

    private static (Reward, string) Describe(Prize prize) => prize.PrizeType switch
    {
        Prize.Type.Currency when prize.CurrencyAmount is { Currency: { } currency } amount =>
            (new(currency.GetInfo<Sprite>("Icon") ?? GemArt.Gem, $"+{Numbers.Write(amount.IntValue)}"), currency.PluralDescriptor),
        Prize.Type.Powerup => (new(prize.Powerup!.Image ?? Signs.Mystery), prize.Powerup.PowerupName),
        Prize.Type.Ware => (new(prize.Ware!.Image ?? BoostArt.Tile(Coat.Lilac, Signs.Style)), prize.Ware.Name),
        Prize.Type.MultiWare => (new(prize.MultiWare.Ware!.Image ?? Signs.Mystery, $"×{prize.MultiWare.Amount}"), prize.MultiWare.Ware.Name),
        Prize.Type.Life => (Reward.Lives(prize.Lives), prize.Lives == 1 ? "Life" : "Lives"),
        Prize.Type.InfiniteLives => (new(TreasureArt.EndlessHeart, WriteTime(prize.InfiniteLivesDuration)), "Free lives"),
        _ => (new(GemArt.Gem, $"+{prize.WalletItem?.Amount ?? 0}"), "Gems"),
    };

    /// <summary>So long lives cost nothing.</summary>
    public static string WriteTime(TimeSpan time) => time.TotalMinutes < 60 || time.Minutes > 0 ? $"{time.TotalMinutes:0} MIN" : $"{time.TotalHours:0} H";
}
