using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Hidden widgets that are painted behind a curtain while the game loads and then removed, so that the first popup opens without a delay.
/// </summary>
public static class WidgetWarmUp
{
    public static Stagenode Build()
    {
        Stagenode[] parts =
        [
            new Paragraph(CombinedText.Untranslated("All that comes later is painted now.")),
            new RewardSlots(
                Reward.Gems(250), Reward.Coins(2_000), Reward.Lives(5), new(BoostArt.Swap), new(BoardLook.Wood.Miniature), new(StoneArt.Glass[0]))
            {
                PopsUp = false,
            },
            new ProgressBar(15, 8, TreasureArt.Star),
            new Countdown(TimeSpan.FromDays(2)),
            new Switch(true),
            new ScrollList<Counter>(72, static () => new(GemArt.Gem), static (row, index) => row.Number = index) { Count = 3, InitialIndex = 1 }
                .In(Rect.Around(0, 0, 400, 160)),
            new BoostSlot { Boost = (ColorScheme.Player, IconArt.Swap, Phrases.BoostSwap), Count = 3 },
            new Card(GemArt.Packs[0]) { Amount = 80, Price = new(Price.Money("$0.99")), IsNew = true, Sale = Phrases.CardSale(50) },
            .. RarityLook.All.Select(static rarity => (Stagenode)new Card(GemArt.Gem) { Rarity = rarity, Amount = Numbers.Times(3) }),
        ];
        var node = new Stagenode("Rehearsal");
        node.Add(new Group { CatchesInput = false });
        node.Add(new Curtain { Raised = node.Destroy });
        node.Add(new PopupFrame(CombinedText.Untranslated("READY?"))
        {
            Hero = TreasureArt.Heart,
            // As its body, they would make the popup so high that it would be smaller than others.
            Front = new Stagenode("Parts") { new ColumnGroup(), parts },
            Second = new SideButton(Phrases.ButtonLater),
            Main = new MainButton(Phrases.ButtonPlay),
            Close = static () => { },
            Help = static () => { },
        });
        return node;
    }
}
