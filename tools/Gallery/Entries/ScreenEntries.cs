/*
 * Composes whole screens out of widgets and art with sample values, to judge how the parts look
 * together. Each entry has one builder that returns its nodes from back to front, so the order of
 * the items decides what covers what. Positions are mostly fixed numbers, with At placing by the
 * left and top edges and Rect.Around by the centre; Column divides a row into equal cards. Light
 * is the common way to add a glow.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Ui.Widgets;
using static Varnolo.Art.Grid;

namespace Gallery;

/// <summary>
/// Whole screens built from widgets and art: the map's landscapes, a popup over the map, a store, a collection, and an open chest.
/// </summary>
static class ScreenEntries
{
    public static readonly Entry[] All =
    [
        new("level-popup", "the popup before a boss level, over the map", LevelPopup, 1),
        new("store", "the store page", Store, 1),
        new("collection", "the boards that a player owns, and those that they can get", Collection),
        new("open-chest", "a boss chest that has just burst open", OpenChest),
    ];

    /// <summary>
    /// Used by the collection here and open to other entry classes. Only the gems get a More
    /// callback, which does nothing, so that one counter is shown with it and two without.
    /// </summary>
    internal static Wallet BuildWallet() =>
        new(
            new(GemArt.Gem, 1_250) { More = static () => { } }, new(TreasureArt.Heart) { Text = Phrases.PiggyFull },
            new(TreasureArt.Star) { Text = Phrases.NumberOf(8, 15) });

    /// <summary>
    /// The shade comes after the map and before the popup, so it dims the one and not the other;
    /// the speech bubble comes last to lie over the popup. In the row of boosts, the three slots
    /// are 168 wide and 192 apart, which leaves gaps of 24. The perk is 216 from the last slot, so
    /// a gap of 48 sets it apart. The row runs from -384 to 384.
    /// </summary>
    private static IEnumerable<Stagenode> LevelPopup() =>
    [
        .. MapEntries.Map(20),
        new("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) },
        new PopupFrame(CombinedText.Untranslated("TOVE"))
        {
            Hero = StaticAvatars.Boss(Cast.Find("Tove")!.Outfit),
            Body =
            [
                new("Level", Rect.Around(0, 0, PopupFrame.ContentWidth, 40)) { new Label(CombinedText.Untranslated("BOSS OF LEVEL 20"), Typography.Caption) },
                BuildRules(),
                new("Boosts", Rect.Around(0, 0, PopupFrame.ContentWidth, 168))
                {
                    new BoostSlot { Boost = (ColorScheme.Player, IconArt.Swap, Phrases.BoostSwap.ToUpper()), Count = 3 }.In(Rect.Around(-300, 0, 168, 168)),
                    new BoostSlot(static () => { }).In(Rect.Around(-108, 0, 168, 168)),
                    new BoostSlot { Lock = Phrases.CardLock(25) }.In(Rect.Around(84, 0, 168, 168)),
                    new Stagenode("Perk", Rect.Around(300, 0, 168, 168))
                    {
                        new Picture(SlabArt.Medal),
                        new Stagenode("Sign", Rect.Around(0, 24, 68, 68)) { new Picture(IconArt.TakeOne) },
                        new Stagenode("Name", Rect.Around(0, -34, 168, 32))
                        {
                            new Label(CombinedText.Untranslated("TAKE"), ColorScheme.Lilac.TextStyle(FontSize.Tag)),
                        },
                    },
                },
            ],
            Main = new MainButton(Phrases.ButtonPlay),
            Close = static () => { },
        },
        At(
            "Line", 40, 320, 272, 144, new Picture(SlabArt.Bubble(new(188, 40))),
            new Label(CombinedText.Untranslated("Count on\nlosing!"), Typography.Plain with { Color = Color.Hex(0x3A2478) })).Turned(-3),
    ];

    /// <summary>
    /// Two halves, each 384 wide, meet at x = 0: the target on the left around -192, the rounds on
    /// the right around 192.
    /// </summary>
    private static Stagenode BuildRules() => new("Match", Rect.Around(0, 0, PopupFrame.ContentWidth, 176))
    {
        new Picture(SlabArt.Socket),
        new Stagenode("Target caption", Rect.Around(-192, 48, 384, 32)) { new Label(Phrases.MatchFirstTo, Typography.Caption) },
        new Stagenode("Target", Rect.Around(-192, -24, 384, 96))
        {
            new Label(Numbers.Write(30), ColorScheme.Panel.TextStyle(FontSize.Action) with { Color = Palette.Sun }),
        },
        new Stagenode("Rounds caption", Rect.Around(192, 48, 384, 32)) { new Label(Phrases.MatchRounds, Typography.Caption) },
        Enumerable.Range(0, 3).Select(static i =>
        {
            // The first round is lit as the current one. The three pills stand at x = 96, 192 and
            // 288, so the middle one is centred under its caption.
            var colorScheme = i == 0 ? ColorScheme.Sun : ColorScheme.Off;
            return new Stagenode("Round", Rect.Around(96 + i * 96, -24, 80, 64))
            {
                new Picture(SlabArt.Slab(colorScheme, SlabArt.Pill, 6)),
                new Label(CombinedText.Untranslated($"{i + 1}"), colorScheme.TextStyle(FontSize.Line)),
            };
        }),
    };

    private static IEnumerable<Stagenode> Store()
    {
        (string Amount, string Price)[] packs = [("80", "$0.99"), ("250", "$2.99"), ("700", "$6.99"), ("1,600", "$12.99")];
        // Made ahead of the list because the cooldown has to be started on the button itself; the
        // card of the free chest takes it further down. 165 seconds leave 2 minutes and 45 seconds
        // to wait.
        var free = new PriceButton(Price.Ad);
        free.CoolDown(TimeSpan.FromSeconds(165));
        // The bundle spans 40 to 1040, and its title and slots are inset by 24 on both sides. The
        // two chest cards below are 488 wide with a gap of 24, so they end at the same edges: 40
        // to 528 and 552 to 1040. Slab, title, slots, button and sale tag are separate nodes, so
        // moving the bundle means moving all five.
        return
        [
            ArtEntries.Backdrop(),
            new Wallet(new(GemArt.Gem, 1_250), new(TreasureArt.Heart, 5), new(TreasureArt.Coin, 8_400)).At(Margin, Margin),
            At("Bundle", 40, Top, 1000, 432, new Picture(SlabArt.Slab(ColorScheme.Hero, 48, 12))),
            At("Title", 64, 188, 952, 72, new Label(CombinedText.Untranslated("BUNDLE OF THE DAY"), ColorScheme.Hero.TextStyle(FontSize.Title))),
            new RewardSlots(
                Reward.Gems(250), Reward.Coins(2_000), new(TreasureArt.EndlessHeart, CombinedText.Untranslated("1 h")), new(BoostArt.Swap, Numbers.Times(3)),
                new(BoostArt.Burn, Numbers.Times(3))) { Columns = 5, PopsUp = false }.At(64, 280, 952, 208),
            new PriceButton(Price.Money("$4.99"), isMain: true).At(340, 520, 400),
            new SaleTag(Phrases.CardSale(50)).At(844, 128).Turned(8),
            .. packs.Select(static (pack, i) =>
            {
                // The four packs share one row. Index 2, the pack of 700, is marked as the best
                // and also gets the tag; the two conditions belong together. Each pack takes its
                // picture from GemArt.Packs by the same index, so a fifth pack needs a fifth
                // picture and a new column count.
                var (left, width) = Column(i, 4);
                return new Card(GemArt.Packs[i])
                {
                    Amount = CombinedText.Untranslated(pack.Amount),
                    Price = new(Price.Money(pack.Price)),
                    IsBest = i == 2,
                    Tag = i == 2 ? Phrases.CardBestValue : CombinedText.Empty,
                }.At(left, 744, width);
            }),
            new Card(ChestArt.Closed(ChestLook.Film)) { Name = CombinedText.Untranslated("FREE CHEST"), Price = free }.At(40, 1208, 488, 440),
            new Card(ChestArt.Closed(ChestLook.Boosts))
            {
                Name = CombinedText.Untranslated("BOOST CHEST"), Price = new(Price.Gems(10)),
            }.At(552, 1208, 488, 440),
            PlaceBar.ShowAll(Phrases.PlaceShop),
        ];
    }

    private static IEnumerable<Stagenode> Collection()
    {
        (BoardLook Look, RarityLook Rarity, string Lock)[] boards =
        [
            (BoardLook.Wood, RarityLook.Common, ""), (BoardLook.Marble, RarityLook.Epic, ""), (BoardLook.Toy, RarityLook.Uncommon, ""),
            (MoreBoards.Rose, RarityLook.Fancy, ""), (MoreBoards.Lagoon, RarityLook.Uncommon, ""), (MoreBoards.Ice, RarityLook.Rare, "LEVEL 40"),
            (MoreBoards.Ember, RarityLook.Epic, "LEVEL 55"), (MoreBoards.Royal, RarityLook.Legendary, "LEVEL 70"),
        ];
        // The full-size board is reused, shrunk to 48 per cent and tilted. It has to match the
        // card marked as chosen below, which is index 1, the marble board, as do the rarity tag
        // and the name beside it.
        var board = BoardEntries.Board(BoardLook.Marble, StoneSet.Glass);
        board.Scale = new(.48f);
        board.AnchoredPosition = new(-256, 314);
        board.Rotation = 6;
        // Halo and rays lie under the board and share a centre: -196 + 960 / 2 and -216 + 1000 / 2
        // both give 284 from the left, and 156 + 480 and 136 + 500 both give 636 from the top. If
        // the size of one changes, its left and top must change by half as much, or the rays drift
        // off the halo.
        return
        [
            ArtEntries.Backdrop(),
            Light(
                "Halo", -196, 156, 960,
                LightArt.Glow(RarityLook.Epic.Colour.WithAlpha(190), RarityLook.Epic.Colour.WithAlpha(70), RarityLook.Epic.Colour.WithAlpha(0))),
            Light("Rays", -216, 136, 1000, CardArt.Rays, (Color)RarityLook.Epic.Colour.Toward(SKColors.White, .4f) with { A = .24f }),
            BuildWallet().At(Margin, Margin),
            new TabRow(Phrases.CollectionBoards, Phrases.CollectionStones).At(Margin, Top),
            board,
            new Tag(RarityLook.Epic.Name, RarityLook.Epic.Tag).At(552, 376),
            At(
                "Name", 552, 456, 488, 216,
                new Label(CombinedText.Untranslated("NIGHT\nMARBLE"), Typography.Bold(FontSize.Headline)) { Align = TextAlign.Left }),
            new MainButton(Phrases.CollectionEquip).At(552, 720, 488),
            .. boards.Select(static (shown, i) =>
            {
                // Four cards to a row, with rows 328 apart: index 5 goes to column 1 at a top of
                // 1024 + 328 = 1352. The integer division must come before the multiplication. In
                // use, chosen and new are set on different cards, so that each mark can be seen
                // alone.
                var (left, width) = Column(i % 4, 4);
                return new Card(shown.Look.Miniature)
                {
                    Rarity = shown.Rarity, Lock = CombinedText.Untranslated(shown.Lock), IsInUse = i == 0, IsChosen = i == 1, IsNew = i == 3,
                }.At(left, 1024 + i / 4 * 328, width);
            }),
            PlaceBar.ShowAll(Phrases.PlaceStyle),
        ];
    }

    /// <summary>
    /// The chest is painted in layers: lid and mouth first, then the stones, then the body in
    /// front, so that the heap seems to lie inside. The prize cards follow, to lie over chest and
    /// light.
    /// </summary>
    private static IEnumerable<Stagenode> OpenChest()
    {
        yield return ArtEntries.Backdrop();
        yield return new("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) };
        yield return Light("Halo", -80, 760, 1240, LightArt.Glow(new(0xFF, 0xB0, 0x38, 150), new(0xE8, 0x58, 0x78, 80), new(0x70, 0x40, 0xE0, 0)));
        yield return At("Stream", 0, 0, 1080, 1452, new Picture(LightArt.Stream(262)) { Blend = SKBlendMode.Plus });
        // Lid, mouth and body use the same square of 640 at the same place, which makes the pieces
        // line up. Move or resize all three together.
        yield return At("Lid", 220, 1112, 640, 640, new Picture(OpenChestArt.Lid(ChestLook.Boss)));
        yield return At("Mouth", 220, 1112, 640, 640, new Picture(OpenChestArt.Mouth));
        // Centred at 140 + 800 / 2 = 540, like the halo behind the lid. It is added after the
        // mouth and before the stones, so it lights the opening without washing them out.
        yield return Light("Blaze", 140, 1002, 800, LightArt.Glow(new(0xFF, 0x78, 0x18, 110), new(0xFF, 0x58, 0x18, 60), new(0xFF, 0x40, 0x20, 0)));
        (float X, float Y, float Size)[] heap =
        [
            (360, 1394, 92), (724, 1392, 92), (440, 1374, 100), (640, 1372, 104), (540, 1358, 112), (306, 1432, 84), (776, 1432, 84), (388, 1428, 88),
            (694, 1428, 92), (484, 1416, 96), (594, 1416, 92),
        ];
        // The heap lists centres, while At wants the left and top edges, hence the half size taken
        // off: (360, 1394, 92) is placed at 314, 1348. Later stones cover earlier ones. The eleven
        // stones go through six pictures and start again, so the seventh looks like the first.
        for (var i = 0; i < heap.Length; i++)
            yield return At(
                "Stone", heap[i].X - heap[i].Size / 2, heap[i].Y - heap[i].Size / 2, heap[i].Size, heap[i].Size, new Picture(StoneArt.Glass[i % 6]));
        // Tints the stones from above with added light; it has to come after them and before the
        // body, which would otherwise be tinted as well.
        yield return At("On the heap", 252, 1240, 576, 208, new Picture(LightArt.Rise(new(0xFF, 0xA0, 0x30, 80))) { Blend = SKBlendMode.Plus });
        yield return At("Body", 220, 1112, 640, 640, new Picture(OpenChestArt.Body(ChestLook.Boss)));
        yield return new Card(GemArt.Gem) { Rarity = RarityLook.Common, Amount = Phrases.NumberPlus(30) }.At(32, 808).Turned(-8);
        yield return new Card(TreasureArt.EndlessHeart) { Rarity = RarityLook.Epic, Amount = Phrases.TimeMinutes(15) }.At(816, 808).Turned(8);
        yield return new PrizeCard(new(BoostArt.Swap, Numbers.Times(3)), CombinedText.Untranslated("SWAP"), RarityLook.Uncommon) { IsNew = true }.At(276, Top);
        yield return At("Go on", 140, 1796, 800, 64, new Label(Phrases.ChestGoOn, Typography.Bold(FontSize.Line)));
    }

    /// <summary>
    /// Draws a square picture with additive blending, so it can brighten what lies beneath but not
    /// darken it. Without a colour the light keeps its own; null stands for white because a default
    /// argument must be a compile-time constant.
    /// </summary>
    private static Stagenode Light(string name, float left, float top, float side, Sprite light, Color? colour = null) =>
        At(name, left, top, side, side, new Picture(light) { Blend = SKBlendMode.Plus, Color = colour ?? Color.White });
}
