/*
 * Builds the gallery's scenes of the game's static art and effects, as flat sequences of nodes
 * with hand-set places. The table of entries holds the methods rather than their results, and
 * since these are iterators, nodes come into being only while a scene is being enumerated. A scene
 * yields its backdrop first and then whatever lies on it, because later nodes are drawn over
 * earlier ones. Coordinates count from the middle of the scene, with y growing upwards, so loops
 * step down the page by subtracting from y. The backdrop is shared with the other entry classes.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Effects;
using Varnolo.Ui.Widgets;

namespace Gallery;

static class ArtEntries
{
    /// <summary>
    /// The effects entry alone sets Seconds, because its contents move and have to be shown at .32
    /// to be seen at their peak. The other entries here stand still, so the moment doesn't matter
    /// to them.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("coats", "every colour of buttons and panels, with sockets, badges and tags", ColorSchemes),
        new("icons", "the signs on buttons, and treasures", Icons),
        new("banners", "the banners of a match with their texts", Banners),
        new("effect-pieces", "the parts that effects are made of", Pieces),
        new("effects", "captures, fire, swapping and confetti at their peak", Effects, Seconds: .32f),
    ];

    /// <summary>
    /// Makes new nodes on each call, so that scenes don't share one. Callers must yield it before
    /// their other nodes, or it would cover them.
    /// </summary>
    public static Stagenode Backdrop() => new("Backdrop") { new FillsWindow(), new Picture(BackdropArt.Dusk) };

    private static IEnumerable<Stagenode> Effects()
    {
        yield return Backdrop();
        yield return new("Wood", Rect.Around(0, 20, 780, 1300)) { new Picture(BoardArt.Wood) };
        // Effects go down the wood in steps of 330, at 440, 110, -220 and so on. Nothing limits
        // the number of rows, so further molds would run into the confetti at -900.
        var y = 440f;
        foreach (var mold in EffectMolds.All.Values)
        {
            yield return new("Pit", Rect.Around(0, y, 186, 136)) { new Picture(BoardArt.Hollow) };
            var effect = mold.Instantiate();
            // The effect gets the same y as the pit yielded just before it, and so plays over the
            // middle of that pit.
            effect.AnchoredPosition = new(0, y);
            yield return effect;
            y -= 330;
        }
        var confetti = EffectMolds.BuildConfetti();
        // This is set before the confetti is put into a node and handed out, so that it is already
        // in force when the node is enabled.
        confetti.PlaysOnEnable = true;
        yield return new("Confetti", Rect.Around(0, -900, 700, 40)) { confetti };
    }

    private static IEnumerable<Stagenode> Icons()
    {
        yield return Backdrop();
        (string Name, Sprite Icon, ColorScheme ColorScheme)[] boosts =
        [
            ("TAKE", IconArt.TakeOne, ColorScheme.Go), ("SWAP", IconArt.Swap, ColorScheme.Player), ("BACK", IconArt.BackOne, ColorScheme.Lilac),
            ("BURN", IconArt.Burn, ColorScheme.Opponent),
        ];
        // Four columns 245 apart start at -367, so they lie at -367, -122, 123 and 368, nearly
        // symmetric about the middle. The other groups of this scene use the same columns.
        for (var i = 0; i < boosts.Length; i++)
            yield return new BoostSlot
            {
                Boost = (boosts[i].ColorScheme, boosts[i].Icon, CombinedText.Untranslated(boosts[i].Name)),
            }.In(Rect.Around(-367 + i * 245, 780, 168, 168));

        Sprite[] signs = [IconArt.Close, IconArt.Back, IconArt.Arrow, IconArt.Pause, IconArt.Settings, IconArt.Lock, IconArt.Check, IconArt.Plus];
        // The integer division picks the row before it is multiplied. Sign 5, for example, has
        // column 1 and row 1, and so lies at -122, 300. Neighbouring columns alternate between two
        // colours.
        for (var i = 0; i < signs.Length; i++)
            yield return new("Sign", Rect.Around(-367 + i % 4 * 245, 500 - i / 4 * 200, 140, 140))
            {
                new Picture(SlabArt.Slab(i % 2 == 0 ? ColorScheme.Lilac : ColorScheme.Player, 48, 12)),
                new Stagenode("Icon", Rect.Around(0, 0, 84, 84)) { new Picture(signs[i]) },
            };

        Sprite[] treasures = [TreasureArt.Star, TreasureArt.EmptyStar, TreasureArt.Heart, TreasureArt.Coin];
        // Treasures appear without a slab, each large and again at 64 units below, to show whether
        // they can still be recognised when small.
        for (var i = 0; i < treasures.Length; i++)
        {
            yield return new("Large", Rect.Around(-367 + i * 245, -20, 220, 220)) { new Picture(treasures[i]) };
            yield return new("Small", Rect.Around(-367 + i * 245, -210, 64, 64)) { new Picture(treasures[i]) };
        }

        // Repeats the four boosts and eight signs without slabs. These twelve fill three rows, at
        // -400, -600 and -800. The boosts come first and so take up the top row.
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
            ("CAPTURE!", BannerArt.Capture), ("EXTRA MOVE!", BannerArt.ExtraMove), ("TIE-BREAK!", BannerArt.TieBreak), ("ROUND 2", BannerArt.Round),
            ("ROUND LOST", BannerArt.Opponent),
        ];
        // Five banners at steps of 290 reach from 480 down to -680, which still lies on the wood.
        // A sixth would be at -970, beyond its lower edge at -630.
        for (var i = 0; i < banners.Length; i++)
        {
            yield return new(banners[i].Text, Rect.Around(0, 480 - i * 290, 700, 150))
            {
                new Picture(banners[i].Ribbon), new Label(CombinedText.Untranslated(banners[i].Text), BoardTypography.Title),
            };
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
        // Nine pieces fill three rows of three, at 640, 260 and -120. Width and height come from
        // the table, as pieces such as the paper, 120 by 66, aren't square.
        for (var i = 0; i < pieces.Length; i++)
            yield return new("Piece", Rect.Around(-290 + i % 3 * 290, 640 - i / 3 * 380, pieces[i].Width, pieces[i].Height))
            {
                new Picture(pieces[i].Sprite) { Color = pieces[i].Color },
            };
    }

    private static IEnumerable<Stagenode> ColorSchemes()
    {
        yield return Backdrop();
        (string Name, ColorScheme ColorScheme)[] schemes =
        [
            ("Go", ColorScheme.Go), ("Sun", ColorScheme.Sun), ("Player", ColorScheme.Player), ("Opponent", ColorScheme.Opponent), ("Lilac", ColorScheme.Lilac),
            ("Hero", ColorScheme.Hero), ("Panel", ColorScheme.Panel), ("Frame", ColorScheme.Frame), ("Off", ColorScheme.Off), ("Cream", ColorScheme.Cream),
        ];
        // Two schemes share a row, so ten take up five rows, from 820 down to 100. An eleventh
        // would lie at -80 and overlap the socket below, whose upper edge is at -100.
        for (var i = 0; i < schemes.Length; i++)
        {
            // The middle of a column, from which the wide slab is shifted to the left and the
            // square sweet to the right. In the left column they lie at -338 and -82, which leaves
            // 36 units between them.
            var x = i % 2 == 0 ? -254 : 254;
            var y = 820 - i / 2 * 180;
            yield return new(schemes[i].Name, Rect.Around(x - 84, y, 320, 120))
            {
                new Picture(SlabArt.Slab(schemes[i].ColorScheme, 48, 12)),
                new Label(CombinedText.Untranslated(schemes[i].Name), schemes[i].ColorScheme.TextStyle(FontSize.Line)),
            };
            yield return new("Sweet", Rect.Around(x + 172, y, 120, 120)) { new Picture(SlabArt.Sweet(schemes[i].ColorScheme, 32, 12)) };
        }
        // From here on, single pieces without a scheme have fixed places in three columns, below
        // the rows of the loop.
        yield return new("Socket", Rect.Around(-338, -200, 320, 200)) { new Picture(SlabArt.Socket) };
        yield return new("Waiting", Rect.Around(0, -200, 200, 200)) { new Picture(SlabArt.Waiting) };
        yield return new("Groove", Rect.Around(338, -200, 320, 88)) { new Picture(SlabArt.Groove) };
        yield return new("Medal", Rect.Around(-338, -460, 200, 200)) { new Picture(SlabArt.Medal) };
        yield return new("Bubble", Rect.Around(0, -460, 320, 160)) { new Picture(SlabArt.Bubble(new(200, 40))) };
        yield return new("Sale tag", Rect.Around(338, -460, 208, 80)) { new Picture(SlabArt.SaleTag) };
        yield return new("Card", Rect.Around(-300, -740, 232, 296)) { new Picture(CardArt.Tile(RarityLook.Epic)) };
        yield return new("Lock", Rect.Around(0, -740, 160, 160)) { new Picture(GemArt.Lock) };
        yield return new("Chest", Rect.Around(300, -740, 260, 260)) { new Picture(ChestArt.Closed(ChestLook.Plain)) };
    }
}
