using System.Globalization;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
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

    public Reward ToItemDisplayData(SpriteRepository sprites) => new(GetSprite(sprites) ?? Signs.Mystery, GetAmount());

    public override string ToString() => $"{Type} {Subtype} {Amount}";

    private Sprite? GetSprite(SpriteRepository sprites) => Type switch
    {
        StoreBundleItemType.Life => sprites.TryGetSprite("life"),
        StoreBundleItemType.InfiniteLife => sprites.TryGetSprite("infinite_lives"),
        StoreBundleItemType.PowerUp => sprites.GetBoosterByName(Subtype),
        StoreBundleItemType.Customization => sprites.TryGetSprite("looks"),
        _ => sprites.TryGetSprite(WalletConst.ConvertToWalletConst(Subtype)),
    };
}
