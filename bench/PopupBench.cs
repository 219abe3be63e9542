using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Bench;

/// <summary>
/// Opens a popup with 12 cards over a screen at full size, painted by the processor, and tells how long its frames take:
/// the first time, when everything is new, and once more. What players get is compiled ahead, so measure that:
/// <c>dotnet publish bench -c Release -p:PublishReadyToRun=true -o DIR</c>, then <c>dotnet DIR/Bench.dll popup</c>.
/// </summary>
static class PopupBench
{
    public static void Run()
    {
        using var painted = new PaintedHost(1080, 1920);
        var host = painted.Host;
        var popups = new Stagenode("Popups");
        host.Stage.Scenes.Show("Screen",
        [
            new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) },
            new Wallet(new(GemArt.Gem, 1_250), new(TreasureArt.Heart, 5), new(TreasureArt.Star, 8)).At(Grid.Margin, Grid.Margin),
            PlaceBar.ShowAll(Phrases.PlaceMap),
            popups,
            Rehearsal.Build(),
        ]);
        painted.Frames(60);

        foreach (var time in new[] { "first", "second" })
        {
            host.Stage.MainThread.Post(() => popups.Add(Open()));
            var frames = painted.Frames(60);
            Console.WriteLine($"{time} time: longest frame {frames.Max():F1} ms; all: {string.Join(' ', frames.Select(static ms => ms.ToString("F1")))}");
            popups.Children[0].Destroy();
            painted.Frames(30);
        }
    }

    private static Stagenode Open()
    {
        var motion = new ClipPlayer(Motions.Popup);
        var cards = new Stagenode("Cards", Rect.Around(0, 0, 768, 1260)) { Enumerable.Range(0, 12).Select(BuildCard) };
        var content = new Stagenode("Content") { new Group { Alpha = 0 }, motion, new PopupFrame(CombinedText.Untranslated("TWELVE CARDS")) { Body = [cards], Main = new MainButton(CombinedText.Untranslated("TAKE ALL")), Close = static () => { } } };
        content.GlidesOnPixels = true;
        return new("Popup", Rect.Around(0, 0, 1080, 1920))
        {
            new Curtain { Raised = () => motion.Play() },
            new Stagenode("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) },
            content,
        };
    }

    private static Stagenode BuildCard(int index)
    {
        Sprite[] things = [GemArt.Gem, TreasureArt.Coin, TreasureArt.EndlessHeart, BoostArt.Swap, BoostArt.Burn, BoostArt.TakeOne, BoardLook.Wood.Miniature, BoardLook.Marble.Miniature, BoardLook.Toy.Miniature, GemArt.Packs[2], GemArt.Packs[3], StoneArt.Glass[2]];
        return new Card(things[index]) { Rarity = RarityLook.All[index % RarityLook.All.Length], Amount = CombinedText.Untranslated($"×{index + 1}") }.In(Rect.Around((index % 3 - 1) * 256, (1.5f - index / 3) * 320, 232, 296));
    }
}
