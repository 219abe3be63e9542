using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A price as it is displayed.</summary>
public sealed record Price(CombinedText Text, Sprite? Icon = null)
{
    public static readonly Price Free = new(Phrases.PriceFree);

    /// <summary>The price of things that the player gets for watching an advert.</summary>
    public static readonly Price Ad = new(Phrases.PriceFree, MenuIcons.Film);

    public static Price Gems(int amount) => new(Numbers.Write(amount), GemArt.Gem);

    public static Price Coins(int amount) => new(Numbers.Write(amount), TreasureArt.Coin);

    /// <param name="amount">The price as formatted by the store, including the currency.</param>
    public static Price Money(string amount) => new(CombinedText.Untranslated(amount));
}
