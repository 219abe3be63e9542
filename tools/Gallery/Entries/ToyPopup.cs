/*
 * Builds a popup whose main button takes 90 gems from the counter that the caller passes in, while
 * the side button and the close button both run the caller's close action. The popup keeps no
 * balance of its own, and buying leaves it open.
 */
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Gallery;

/// <summary>Sells lives for gems from a toy wallet, as an example of how to write a popup.</summary>
static class ToyPopup
{
    public static PopupFrame Build(Counter gems, Action close)
    {
        const int price = 90;
        var buy = new PriceButton(Price.Gems(price), isMain: true);
        buy.Clicked = () =>
        {
            // The comparison comes after the payment, so that it judges the remaining gems: from
            // 1,250, thirteen purchases leave 80, and the button becomes unaffordable.
            gems.CountTo(gems.Number - price);
            buy.IsAffordable = gems.Number >= price;
        };
        return new(CombinedText.Untranslated("OUT OF LIVES"))
        {
            Hero = TreasureArt.Heart,
            Body =
            [
                new Paragraph(CombinedText.Untranslated("Fill up your lives and play on at once, or come back in half an hour.")),
                new RewardSlots(Reward.Lives(5), new(TreasureArt.EndlessHeart, CombinedText.Untranslated("15 min"))),
            ],
            Second = new SideButton(CombinedText.Untranslated("ASK FRIENDS"), close),
            Main = buy,
            Close = close,
        };
    }
}
