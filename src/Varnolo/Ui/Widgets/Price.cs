using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>What something costs, as it is shown.</summary>
public sealed record Price(CombinedText Text, Sprite? Sign = null)
{
    public static readonly Price Free = new(Phrases.PriceFree);

    /// <summary>The player watches an ad.</summary>
    public static readonly Price Ad = new(Phrases.PriceFree, Signs.Film);

    public static Price Gems(int amount) => new(Numbers.Write(amount), GemArt.Gem);

    public static Price Coins(int amount) => new(Numbers.Write(amount), TreasureArt.Coin);

    /// <param name="amount">As the store says it, with its currency.</param>
    public static Price Money(string amount) => new(CombinedText.Untranslated(amount));
}
