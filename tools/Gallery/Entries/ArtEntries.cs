using Stagix;
using Varnolo.Art;

namespace Gallery;

static class ArtEntries
{
    public static readonly Entry[] All =
    [
        new("panels", "buttons and panels in all colours", Panels),
    ];

    public static Stagenode Backdrop() => new Stagenode("Backdrop", Rect.Around(0, 0, Canvas.Width, Canvas.Height)) { new Picture(BackdropArt.Dusk) };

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
