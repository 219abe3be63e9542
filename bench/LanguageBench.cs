using Stagix;
using Varnolo.Art;
using Varnolo.Languages;
using Varnolo.Ui.Widgets;

namespace Bench;

/// <summary>
/// Changes the language on a full-size screen with some forty labels, rendered on the CPU, and prints the times of the frames that update them. Run it with the
/// build that players get, as for <see cref="PopupBench"/>.
/// </summary>
static class LanguageBench
{
    public static void Run()
    {
        using var painted = new PaintedHost(1080, 1920);
        painted.Host.Stage.Scenes.Show("Screen",
        [
            new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) },
            new Wallet(new(GemArt.Gem, 1_250), new(TreasureArt.Heart, 5), new(TreasureArt.Star, 8)).At(Grid.Margin, Grid.Margin),
            new PopupFrame(Phrases.SettingsTitle)
            {
                Body =
                [
                    new Paragraph(Phrases.ConsentQuestion),
                    .. ((CombinedText[])[
                        Phrases.SettingsSounds,
                        Phrases.SettingsMusic,
                        Phrases.SettingsVibration,
                        Phrases.SettingsHowToPlay,
                        Phrases.ConsentTitle,
                    ])
                        .Select(static name => (Stagenode)new SideButton(name)),
                    new TabRow(Phrases.InventoryBoosts, Phrases.InventoryPerks, Phrases.InventoryStones).In(Rect.Around(0, 0, PopupFrame.ContentWidth, 104)),
                ],
                Main = new MainButton(Phrases.ButtonPlay),
            },
            PlaceBar.ShowAll(Phrases.PlaceMap),
            // The language selection shows all names, each in its own script.
            .. Locale.All.Select(static (locale, i) => Grid.At(
                locale.Name, 40, 40 + 60 * i, 300, 60, new Label(CombinedText.Untranslated(locale.NativeName), Typography.Plain))),
        ]);
        painted.Frames(60);
        foreach (var locale in Locale.All.Skip(1).Append(Locale.English))
        {
            painted.Host.Stage.MainThread.Post(() => Translator.SetLanguage(locale));
            Console.WriteLine($"{locale.Name,-8} {string.Join(' ', painted.Frames(20).Select(static ms => ms.ToString("F1")))}");
        }
    }
}
