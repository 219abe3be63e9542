using Stagix;
using Varnolo.Art;

namespace Gallery;

static class ArtEntries
{
    public static readonly Entry[] All =
    [
        new("stones", "the six stones and the pearl, large and as in a pit", Stones),
        new("board", "the board's wood and hollows", Board),
        new("panels", "buttons and panels in all colours", Panels),
    ];

    public static Stagenode Backdrop() => new Stagenode("Backdrop", Rect.Around(0, 0, Canvas.Width, Canvas.Height)) { new Picture(BackdropArt.Dusk) };

    private static IEnumerable<Stagenode> Stones()
    {
        yield return Backdrop();
        yield return new Stagenode("Wood", Rect.Around(0, 100, 860, 1240)) { new Picture(BoardArt.Wood) };
        Sprite[] stones = [.. StoneArt.Glass, StoneArt.Pearl];
        for (var i = 0; i < stones.Length; i++)
        {
            yield return Stone(stones[i], -200, 550 - i * 150, 130);
            yield return Stone(stones[i], 60, 550 - i * 150, 80);
            yield return Stone(stones[i], 240, 550 - i * 150, 52);
        }
    }

    private static Stagenode Stone(Sprite glass, float x, float y, float size) => new("Stone", Rect.Around(x, y, size, size))
    {
        new Stagenode("Shadow", Rect.Around(0, -size * .17f, size, size)) { new Picture(StoneArt.Shadow) },
        new Stagenode("Glass", Rect.Around(0, 0, size, size)) { new Picture(glass) },
    };

    private static IEnumerable<Stagenode> Board()
    {
        yield return Backdrop();
        yield return new Stagenode("Wood", Rect.Around(0, -10, 780, 1290)) { new Picture(BoardArt.Wood) };
        yield return new Stagenode("Top store", Rect.Around(0, 545, 600, 150)) { new Picture(BoardArt.Hollow) };
        yield return new Stagenode("Bottom store", Rect.Around(0, -545, 600, 150)) { new Picture(BoardArt.Hollow) };
        for (var i = 0; i < 12; i++)
            yield return new Stagenode("Pit", Rect.Around(i % 2 == 0 ? -135 : 135, 378 - i / 2 * 151, 186, 136)) { new Picture(BoardArt.Hollow) };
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
