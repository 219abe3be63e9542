using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Effects;
using Type = Varnolo.Art.Type;

namespace Gallery;

static class ArtEntries
{
    public static readonly Entry[] All =
    [
        new("panels", "buttons and panels in all colours", Panels),
        new("portraits", "the characters, in both frames and small", Portraits),
        new("icons", "signs on buttons, and treasures", Icons),
        new("banners", "the ribbons of a match with their words", Banners),
        new("effect-pieces", "what effects are thrown together from", Pieces),
        new("effects", "captures, fire, swapping and confetti, at their height", Effects, Seconds: .32f),
    ];

    public static Stagenode Backdrop() => new("Backdrop") { new FillsWindow(), new Picture(BackdropArt.Dusk) };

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

    private static IEnumerable<Stagenode> Icons()
    {
        yield return Backdrop();
        (string Name, Sprite Icon, Sprite Button)[] boosts =
        [
            ("TAKE", IconArt.TakeOne, PanelArt.Go), ("SWAP", IconArt.Swap, PanelArt.Player), ("BACK", IconArt.BackOne, PanelArt.Lilac), ("BURN", IconArt.Burn, PanelArt.Opponent),
        ];
        for (var i = 0; i < boosts.Length; i++)
            yield return new(boosts[i].Name, Rect.Around(-367 + i * 245, 780, 204, 160))
            {
                new Picture(boosts[i].Button),
                new Stagenode("Icon", Rect.Around(0, 18, 88, 88)) { new Picture(boosts[i].Icon) },
                new Stagenode("Name", Rect.Around(0, -52, 190, 40)) { new Label(boosts[i].Name, Type.Name with { Size = 36 }) },
            };

        Sprite[] signs = [IconArt.Close, IconArt.Back, IconArt.Arrow, IconArt.Pause, IconArt.Settings, IconArt.Lock, IconArt.Check, IconArt.Plus];
        for (var i = 0; i < signs.Length; i++)
            yield return new("Sign", Rect.Around(-367 + i % 4 * 245, 500 - i / 4 * 200, 140, 140))
            {
                new Picture(i % 2 == 0 ? PanelArt.Lilac : PanelArt.Player),
                new Stagenode("Icon", Rect.Around(0, 0, 84, 84)) { new Picture(signs[i]) },
            };

        Sprite[] treasures = [TreasureArt.Star, TreasureArt.EmptyStar, TreasureArt.Heart, TreasureArt.Coin];
        for (var i = 0; i < treasures.Length; i++)
        {
            yield return new("Large", Rect.Around(-367 + i * 245, -20, 220, 220)) { new Picture(treasures[i]) };
            yield return new("Small", Rect.Around(-367 + i * 245, -210, 64, 64)) { new Picture(treasures[i]) };
        }

        Sprite[] icons = [.. boosts.Select(static boost => boost.Icon), .. signs];
        for (var i = 0; i < icons.Length; i++)
            yield return new("Large", Rect.Around(-367 + i % 4 * 245, -400 - i / 4 * 200, 170, 170)) { new Picture(icons[i]) };
    }

    private static IEnumerable<Stagenode> Banners()
    {
        yield return Backdrop();
        yield return new("Wood", Rect.Around(0, 20, 780, 1300)) { new Picture(BoardArt.Wood) };
        (string Text, Sprite Ribbon)[] banners =
        [
            ("CAPTURE!", BannerArt.Capture), ("EXTRA MOVE!", BannerArt.ExtraMove), ("TIE-BREAK!", BannerArt.TieBreak), ("ROUND 2", BannerArt.Round), ("ROUND LOST", BannerArt.Opponent),
        ];
        for (var i = 0; i < banners.Length; i++)
        {
            yield return new(banners[i].Text, Rect.Around(0, 480 - i * 290, 700, 150)) { new Picture(banners[i].Ribbon), new Label(banners[i].Text, Type.Title) };
        }
    }

    private static IEnumerable<Stagenode> Pieces()
    {
        yield return Backdrop();
        yield return new("Wood", Rect.Around(0, 20, 980, 1700)) { new Picture(BoardArt.Wood) };
        (Sprite Sprite, Color Color, float Width, float Height)[] pieces =
        [
            (EffectArt.Spark, Palette.Sun, 160, 160), (EffectArt.Puff, Palette.Dusk, 200, 200), (EffectArt.Paper, Palette.Player, 120, 66),
            (EffectArt.Flame, Color.Hex(0xFF8A2B), 150, 190),
            (EffectArt.Swirl, Palette.Player, 300, 300), (HaloArt.Glow, Palette.Sun, 240, 240), (HaloArt.Ripple, Color.White, 200, 200),
            (HaloArt.Edge, Palette.Sun, 186, 136), (HaloArt.Fill, Palette.Go, 186, 136),
        ];
        for (var i = 0; i < pieces.Length; i++)
            yield return new("Piece", Rect.Around(-290 + i % 3 * 290, 640 - i / 3 * 380, pieces[i].Width, pieces[i].Height)) { new Picture(pieces[i].Sprite) { Color = pieces[i].Color } };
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
