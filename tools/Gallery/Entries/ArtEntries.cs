using Stagix;
using Varnolo.Art;
using Varnolo.Board.Effects;

namespace Gallery;

static class ArtEntries
{
    public static readonly Entry[] All =
    [
        new("panels", "buttons and panels in all colours", Panels),
        new("portraits", "the characters, in both frames and small", Portraits),
        new("effects", "captures, fire, swapping and confetti, at their height", Effects, Seconds: .32f),
    ];

    public static Stagenode Backdrop() => new Stagenode("Backdrop", Rect.Around(0, 0, Canvas.Width, Canvas.Height)) { new Picture(BackdropArt.Dusk) };

    private static IEnumerable<Stagenode> Effects()
    {
        yield return Backdrop();
        yield return new("Wood", Rect.Around(0, 20, 780, 1300)) { new Picture(BoardArt.Wood) };
        var y = 440f;
        foreach (var mold in EffectMolds.All.Values)
        {
            yield return new("Pit", Rect.Around(0, y, 186, 136)) { new Picture(BoardArt.Hollow) };
            var effect = mold.Instantiate();
            effect.AnchoredPosition = new(0, y);
            yield return effect;
            y -= 330;
        }
        var confetti = EffectMolds.BuildConfetti();
        confetti.PlaysOnEnable = true;
        yield return new("Confetti", Rect.Around(0, -900, 700, 40)) { confetti };
    }

    private static IEnumerable<Stagenode> Portraits()
    {
        yield return Backdrop();
        for (var i = 0; i < Character.All.Length; i++)
        {
            var portrait = PortraitArt.Portrait(Character.All[i], i % 2 == 0 ? Palette.Player : Palette.Opponent);
            var (x, y) = (i % 2 * 500 - 330, 690 - i / 2 * 440);
            yield return new(Character.All[i].Id, Rect.Around(x, y, 300, 300)) { new Picture(portrait) };
            yield return new("Small", Rect.Around(x + 240, y, 128, 128)) { new Picture(portrait) };
        }
    }

    private static IEnumerable<Stagenode> Panels()
    {
        yield return Backdrop();
        yield return new Stagenode("Panel", Rect.Around(0, 60, 860, 1240))
        {
            new Picture(PanelArt.Panel),
            new Stagenode("Inset", Rect.Around(0, 440, 680, 210)) { new Picture(PanelArt.Inset) },
        };
        Sprite[] buttons = [PanelArt.Go, PanelArt.Player, PanelArt.Sun, PanelArt.Lilac, PanelArt.Opponent, PanelArt.Off];
        for (var i = 0; i < buttons.Length; i++)
            yield return new Stagenode("Button", Rect.Around(i % 2 == 0 ? -190 : 190, 240 - i / 2 * 210, 300, 140))
            {
                new Picture(buttons[i]),
                new Stagenode("Badge", Rect.Around(135, 65, 60, 60)) { new Picture(i % 2 == 0 ? PanelArt.Badge : PanelArt.PlayerBadge) },
            };
    }
}
