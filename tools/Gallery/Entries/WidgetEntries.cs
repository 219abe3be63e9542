/*
 * Builds gallery screens for the widgets from which menus and popups are made. Each entry's method
 * creates its widgets and passes them to Screen, which puts the backdrop and the sounds in front
 * of the list. Widgets that react to each other are linked by closures over shared objects, mostly
 * a gem counter that sits in a wallet and is changed by buttons elsewhere on the screen. Positions
 * given with At count from the top left corner, unlike Rect.Around, which counts from the middle
 * of the parent.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;
using static Varnolo.Art.Grid;

namespace Gallery;

/// <summary>
/// The game's widgets in use: a toy wallet pays, timers run out, and rewards pop up.
/// Each widget has the longest text and the largest number that it can get.
/// </summary>
static class WidgetEntries
{
    /// <summary>
    /// The last number is how long the entry runs before its picture. None of these entries has a
    /// Play, so the picture shows the widgets before any click.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("buttons", "every button in every state; prices are paid with the gems above", Buttons, .4f),
        new("counters", "counters, bars, clocks, badges: tap to see them run", Counters, .4f),
        new("cards", "the cards of offers and of collectibles", Cards, .4f),
        new("rewards", "one to six rewards that pop up", Rewards, 2.5f),
        new("controls", "tabs, switches, boosts and a notice", Controls, .5f),
        new("list", "a thousand rows, of which only a dozen exist at a time", List, .2f),
        new("toy-popup", "an example of how to write a popup", Popup, 1.2f),
    ];

    /// <summary>
    /// The backdrop goes first so that it lies behind the widgets. Later arguments are painted over
    /// earlier ones, which Controls relies on for its notices.
    /// </summary>
    private static IEnumerable<Stagenode> Screen(params IEnumerable<Stagenode> widgets) => [ArtEntries.Backdrop(), NoiseManager.Build(), .. widgets];

    private static IEnumerable<Stagenode> Popup()
    {
        // The wallet and the popup get the same counter, so a purchase in the popup shows in the
        // wallet. Closing does nothing here, because no book holds the popup.
        var gems = BuildGemCounter();
        return Screen(new Wallet(gems).At(Margin, Margin, 320), ToyPopup.Build(gems, static () => { }));
    }

    /// <summary>Builds a gem counter whose plus button adds more.</summary>
    private static Counter BuildGemCounter()
    {
        var gems = new Counter(GemArt.Gem, 1_250);
        // The action reads the number at the time of the click, so repeated clicks add up: 1,250,
        // 1,750, 2,250.
        gems.More = () => gems.CountTo(gems.Number + 500);
        return gems;
    }

    private static IEnumerable<Stagenode> Buttons()
    {
        // One counter serves the wallet at the top and all the price buttons. A sample pairs a
        // price with a change that puts its button into a special state, or with an empty action
        // for the normal state.
        var gems = BuildGemCounter();
        (Price Price, Action<PriceButton> Change)[] samples =
        [
            (Price.Gems(90), static _ => { }), (Price.Gems(12_500), static button => button.IsAffordable = false),
            (Price.Coins(1_200), static _ => { }), (Price.Coins(9_999_999), static button => button.IsInteractable = false),
            (Price.Money("$4.99"), static _ => { }), (Price.Money("₫2.490.000"), static _ => { }),
            (Price.Ad, static _ => { }), (Price.Ad, static button => button.CoolDown(TimeSpan.FromSeconds(12))),
            (Price.Free, static _ => { }), (Price.Free, static button => button.CoolDown(TimeSpan.FromHours(29))),
        ];
        return Screen(
            new Wallet(gems, new(TreasureArt.Heart) { Text = Phrases.PiggyFull }, new(TreasureArt.Coin, 9_999_999)).At(Margin, Margin),
            new MainButton(Phrases.ButtonPlay).At(40, 160),
            new MainButton(Phrases.ButtonPlay) { IsInteractable = false }.At(576, 160, 464),
            new MainButton(CombinedText.Untranslated("WATCH AN AD AND CONTINUE")).At(40, 360),
            new PriceButton(Price.Gems(900), isMain: true).At(576, 360, 464),
            new SideButton(Phrases.ButtonLater).At(40, 560),
            new SideButton(Phrases.ButtonLater) { IsInteractable = false }.At(464, 560),
            new SideButton(CombinedText.Untranslated("INVITE ALL OF YOUR FRIENDS")).At(40, 680),
            new SideButton(CombinedText.Untranslated("SHARE")) { Icon = MenuIcons.Friends }.At(464, 680),
            new RoundButton(IconArt.Close).At(888, 560),
            new RoundButton(IconArt.Settings) { IsInteractable = false }.At(888, 680),
            new Stagenode("Prices") { samples.Select((sample, i) => BuildPrice(sample.Price, sample.Change, gems, i)) });
    }

    /// <summary>
    /// Places the button by its index in two columns: index 3 gives x = 552 and y = 840 + 1 * 120 =
    /// 960. The widths add up to the window's 1080: 40 + 488, a gap of 24, then 488 + 40.
    /// </summary>
    private static Stagenode BuildPrice(Price price, Action<PriceButton> change, Counter gems, int index)
    {
        var button = new PriceButton(price);
        // A click takes a flat 90 gems, whatever price the button shows, and stops at zero: 50
        // gems become 0, not -40.
        button.Clicked = () => gems.CountTo(Math.Max(0, gems.Number - 90));
        change(button);
        return button.At(index % 2 == 0 ? 40 : 552, 840 + index / 2 * 120, 488);
    }

    private static IEnumerable<Stagenode> Counters()
    {
        var gems = new Counter(GemArt.Gem, 1_250);
        // The goal comes first and the current value second, so this is 8 of 15, the same numbers
        // as in the wallet.
        var stars = new ProgressBar(15, 8, TreasureArt.Star);
        var chest = new ProgressBar(3, 2, ChestArt.Closed(ChestLook.Plain)) { ColorScheme = ColorScheme.Player };
        // The samples include the extremes: amounts of nine digits, a full bar with a text in
        // place of its numbers, a bar with a goal of zero, and countdowns from seconds to days.
        return Screen(
            new Wallet(gems, new(TreasureArt.Heart, 5), new(TreasureArt.Star) { Text = Phrases.NumberOf(8, 15) }).At(Margin, Margin),
            new Wallet(
                new(GemArt.Gem, 0) { More = static () => { } }, new(TreasureArt.Coin, 999_999_999),
                new(TreasureArt.Coin, 1_234_567) { More = static () => { } }).At(Margin, 160),
            stars.At(156, 320),
            new ProgressBar(9_999_999, 9_123_456, GemArt.Packs[3]) { ColorScheme = ColorScheme.Lilac }.At(156, 440),
            chest.At(156, 560),
            new ProgressBar(5, 5) { Text = Phrases.ButtonCollect, ColorScheme = ColorScheme.Go }.At(156, 680),
            new ProgressBar(0, 0).At(156, 800),
            new Countdown(TimeSpan.FromSeconds(8)).At(40, 940),
            new Countdown(TimeSpan.FromMinutes(165)).At(344, 940),
            new Countdown(TimeSpan.FromDays(12.3)).At(648, 940),
            new SideButton(CombinedText.Untranslated("WIN SOMETHING"), () =>
            {
                gems.CountTo(gems.Number + 500);
                // A full bar is emptied and any other is filled. The stars go from 8 to 15 on the
                // first click, to 0 on the next, and then to 15 again. The chest bar below starts
                // at 2 of 3 and so keeps the same rhythm.
                stars.FillTo(stars.IsFull ? 0 : 15);
                chest.FillTo(chest.IsFull ? 0 : 3);
            }).At(340, 1100));
    }

    /// <summary>
    /// The cards stand in four columns with a step of 256, at x = 40, 296, 552 and 808. The two
    /// wide cards cover two columns each: 2 * 256 minus the gap of 24 is 488. The upper two rows
    /// are offers with prices, and the lower two are collectibles, which together go through the
    /// rarities and the states in use, chosen, new and locked.
    /// </summary>
    private static IEnumerable<Stagenode> Cards() => Screen(
        new Card(GemArt.Packs[0]) { Amount = Numbers.Write(80), Price = new(Price.Money("$0.99")) }.At(40, 200),
        new Card(GemArt.Packs[1])
        {
            Amount = Numbers.Write(250), Price = new(Price.Money("$2.99")), Sale = Phrases.CardSale(50), OldPrice = CombinedText.Untranslated("$5.99"),
        }.At(296, 200),
        new Card(GemArt.Packs[2]) { Amount = Numbers.Write(700), Price = new(Price.Money("$6.99")), Tag = Phrases.CardBestValue, IsBest = true }.At(552, 200),
        new Card(GemArt.Packs[3])
        {
            Amount = Numbers.Write(1600000), OldPrice = CombinedText.Untranslated("₫4.990.000"), Price = new(Price.Money("₫2.490.000")),
        }.At(808, 200),
        new Card(ChestArt.Closed(ChestLook.Film)) { Name = CombinedText.Untranslated("FREE CHEST"), Price = new(Price.Ad) }.At(40, 664, 488, 440),
        new Card(ChestArt.Closed(ChestLook.Boosts))
        {
            Name = CombinedText.Untranslated("THE LARGEST BOOST CHEST"), Price = new(Price.Gems(10)),
        }.At(552, 664, 488, 440),
        new Card(BoardLook.Wood.Miniature) { Rarity = RarityLook.Common, IsInUse = true }.At(40, 1160),
        new Card(BoardLook.Marble.Miniature) { Rarity = RarityLook.Epic, IsChosen = true }.At(296, 1160),
        new Card(BoardLook.Toy.Miniature) { Rarity = RarityLook.Uncommon, IsNew = true }.At(552, 1160),
        new Card(MoreBoards.Ice.Miniature) { Rarity = RarityLook.Rare, Lock = Phrases.CardLock(40) }.At(808, 1160),
        new Card(BoostArt.Swap) { Rarity = RarityLook.Rare, Amount = Numbers.Times(3) }.At(40, 1488),
        new Card(TreasureArt.EndlessHeart) { Rarity = RarityLook.Legendary, Amount = Phrases.TimeMinutes(15) }.At(296, 1488),
        new Card(GemArt.Gem) { Rarity = RarityLook.Fancy, Amount = Phrases.NumberPlus(10000) }.At(552, 1488),
        new Card(StoneArt.Glass[1]) { Rarity = RarityLook.Locked, Lock = Phrases.CardLock(120) }.At(808, 1488));

    private static IEnumerable<Stagenode> Rewards()
    {
        // The screens show the first one to six of these, so the order matters: the first reward
        // appears in all six groups, the last one only in the largest.
        Reward[] all =
        [
            Reward.Gems(250),
            Reward.Coins(2_000),
            new(TreasureArt.EndlessHeart, CombinedText.Untranslated("1 h")),
            new(BoostArt.Swap, Numbers.Times(3)),
            new(BoostArt.Burn, Numbers.Times(3)),
            Reward.Coins(1_250_000),
        ];
        // The array is needed because Select is lazy: going through it again would create new
        // slots, and the button below would replay ones that aren't on the screen. Count 3 takes
        // all[..3], the first three rewards, and ends up in slots[2].
        var slots = Enumerable.Range(1, 6).Select(count => new RewardSlots(all[..count])).ToArray();
        // Groups of up to three rewards get a box 208 high, and larger ones get 432.
        return Screen(
            slots[0].In(Grid.Box(40, 60, 480, 208)), slots[1].In(Grid.Box(560, 60, 480, 208)), slots[2].In(Grid.Box(156, 320, 768, 208)),
            slots[3].In(Grid.Box(40, 580, 480, 432)), slots[4].In(Grid.Box(560, 580, 480, 432)), slots[5].In(Grid.Box(156, 1080, 768, 432)),
            new SideButton(CombinedText.Untranslated("AGAIN"), () => Array.ForEach(slots, static slot => slot.PopUp())).At(340, 1600));
    }

    private static IEnumerable<Stagenode> Controls()
    {
        // An empty layer that fills the screen and receives the notices that the button shows. It
        // is the last argument of Screen, so that a notice covers the widgets instead of hiding
        // behind them.
        var screen = new Stagenode("Notices").Fill();
        var tabs = new TabRow(Phrases.CollectionBoards, Phrases.CollectionStones);
        var manyTabs = new TabRow(
            CombinedText.Untranslated("ALL"), Phrases.CardNew, CombinedText.Untranslated("FAVOURITE COLLECTIONS"),
            CombinedText.Untranslated("OLD")) { OpenTab = 2 };
        manyTabs.NewsOf(1).SetUndiscovered(true);
        return Screen(
            tabs.At(Margin, 320), manyTabs.At(Margin, 460),
            new Switch(true).At(40, 620), new Switch().At(256, 620), new Switch(true) { IsInteractable = false }.At(472, 620),
            new Switch { IsInteractable = false }.At(688, 620),
            new BoostSlot(static () => { }) { Boost = (ColorScheme.Player, IconArt.Swap, Phrases.BoostSwap.ToUpper()), Count = 3 }.At(156, 780),
            new BoostSlot(static () => { }).At(348, 780),
            new BoostSlot { Lock = Phrases.CardLock(25) }.At(540, 780),
            new BoostSlot(static () => { }) { Boost = (ColorScheme.Opponent, IconArt.Burn, CombinedText.Untranslated("INCINERATE")), Count = 120 }.At(732, 780),
            new SideButton(CombinedText.Untranslated("SAY SOMETHING"), () => Notice.Show(
                screen, CombinedText.Untranslated("There is no connection. What you have won is safe."), MenuIcons.Clock)).At(340, 1040),
            new Notice(CombinedText.Untranslated("You have not enough gems"), GemArt.Gem).At(100, 160),
            screen);
    }

    /// <summary>
    /// One visible line of the list. The list creates a few rows and calls Show whenever a row
    /// stands for another index, so a row belongs to no fixed player.
    /// </summary>
    private sealed class Row : Stagelet
    {
        /// <summary>
        /// The labels and the picture are created with the row and not in Awake, so Show has
        /// something to fill even if it is called first.
        /// </summary>
        private readonly Label _name = new(CombinedText.Empty, Typography.Plain) { Align = TextAlign.Left, Fit = TextFit.Shrink },
            _points = new(CombinedText.Empty, Typography.Plain) { Align = TextAlign.Right };
        private readonly Picture _face = new();

        /// <summary>
        /// Has to set everything that depends on the index, because a reused row still holds the
        /// face, name and points of the previous one.
        /// </summary>
        public void Show(int index)
        {
            // The cast is shorter than the list may be, so the remainder starts over at the first
            // player after the last.
            var player = Cast.All[index % Cast.All.Length];
            _face.Sprite = StaticAvatars.Portrait(player.Outfit, Palette.Player);
            // Indexes 3, 10, 17 and so on get the long name, to show shrinking among normal rows.
            // The others count from one: index 0 is written as 1.
            _name.Phrase = CombinedText.Untranslated(index % 7 == 3 ? "A player with a rather long name indeed" : $"{index + 1}. {player.Id}");
            // Points fall with the index, from 1,234,000 at index 0 to 1,234 at index 999. The
            // 1000 matches the Count of the list; a longer list would reach zero and then negative
            // points.
            _points.Phrase = Numbers.Write((1000 - index) * 1234);
        }

        protected override void Awake()
        {
            // The slab is added first so that it lies behind the rest. The face, name and points
            // then cover -468 to -372, -340 to 160 and 190 to 450, so even a long name can't run
            // into the points.
            Node.Add(new Picture(SlabArt.Slab(ColorScheme.Panel, 48, 8)));
            Node.Add(new Stagenode("Face", Rect.Around(-420, 0, 96, 96)) { _face });
            Node.Add(new Stagenode("Name", Rect.Around(-90, 0, 500, 80)) { _name });
            Node.Add(new Stagenode("Points", Rect.Around(320, 0, 260, 80)) { _points });
        }
    }

    /// <summary>
    /// The first function creates a row without content, and the second fills it for an index.
    /// Keeping them apart is what lets a few rows serve a thousand indexes.
    /// </summary>
    private static IEnumerable<Stagenode> List() =>
        Screen(new ScrollList<Row>(128, static () => new(), static (row, index) => row.Show(index)) { Count = 1000 }.At(Margin, Top));
}
