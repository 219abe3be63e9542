using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Bench;

/// <summary>
/// Opens a popup with 12 cards over a full-size screen, rendered on the CPU, and prints how long its frames take:
/// the first time, when everything is new, and a second time. Players get precompiled code, so measure that:
/// <c>dotnet publish bench -c Release -p:PublishReadyToRun=true -o DIR</c>, then <c>dotnet DIR/Bench.dll popup</c>.
/// </summary>
static class PopupBench
{
    public static void Run()
    {
        using var painted = new PaintedHost(1080, 1920);
        painted.ShowScreen();
        foreach (var time in new[] { "first", "second" })
        {
            var frames = painted.Open(Build);
            Console.WriteLine($"{time} time: longest frame {frames.Max():F1} ms; all: {string.Join(' ', frames.Select(static ms => ms.ToString("F1")))}");
        }
    }

    private static PopupFrame Build() => new(CombinedText.Untranslated("TWELVE CARDS"))
    {
        Body = [new("Cards", Rect.Around(0, 0, 768, 1260)) { Enumerable.Range(0, 12).Select(BuildCard) }],
        Main = new MainButton(CombinedText.Untranslated("TAKE ALL")),
        Close = static () => { },
    };

    private static Stagenode BuildCard(int index)
    {
        Sprite[] sprites =
        [
            GemArt.Gem, TreasureArt.Coin, TreasureArt.EndlessHeart, BoostArt.Swap, BoostArt.Burn, BoostArt.TakeOne, BoardLook.Wood.Miniature,
            BoardLook.Marble.Miniature, BoardLook.Toy.Miniature, GemArt.Packs[2], GemArt.Packs[3], StoneArt.Glass[2],
        ];
        return new Card(sprites[index]) { Rarity = RarityLook.All[index % RarityLook.All.Length], Amount = CombinedText.Untranslated($"×{index + 1}") }
            .In(Rect.Around((index % 3 - 1) * 256, (1.5f - index / 3) * 320, 232, 296));
    }
}
