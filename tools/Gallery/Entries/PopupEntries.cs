/*
 * Lists the popups of the gallery, each with a name, a description, a way to build it and often
 * the moment in seconds at which it is shown. Popups that can be built as nodes go through Screen,
 * which clears the registered services and puts a backdrop behind them. Those that open themselves
 * get an empty node from Screen and are opened by the entry's Play callback instead. Lives, Rating
 * and Settings prepare sample data for popups that need more than one call. Other entry classes
 * use Screen too.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Spends;
using Varnolo.Languages;
using Varnolo.LiveOps.Rating;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Sound;
using Varnolo.Ui.Match.KeepPlaying;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Gallery;

static class PopupEntries
{
    /// <summary>
    /// The builders are lambdas or method groups, so they run after the class is initialised. That
    /// matters for LivesPack, which is declared further down: read directly in this initialiser it
    /// would still be null.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("settings", "the settings, with all options", Settings, .3f),
        new("terms", "the terms of use", static () => Screen(new Stagenode()), 1.5f) { Play = static _ => LegalPages.Show(1) },
        new("privacy", "the privacy policy", static () => Screen(new Stagenode()), 1.5f) { Play = static _ => LegalPages.Show() },
        new("consent", "the request to use the player's data", static () => Screen(new Stagenode()), 1.5f) { Play = static _ => new ConsentFlow().Ask() },
        new("test-store", "the purchase window of the test store, which takes no money", static () => Screen(new Stagenode()), 1.5f)
        {
            // The price is given twice, as the text on show and as a number with its currency, so
            // both have to be changed together.
            Play = static _ => new StandInScreens().AskToBuy(new("", "180 gems", "$4.99", 4.99m, "USD")),
        },
        new("own-advert-landscape", "an advert for a landscape that the player hasn't reached yet", static () => Screen(new Stagenode()), 1.5f)
        {
            // Play opens the advert by itself; the build only provides the background, with an
            // empty node in place of a popup.
            Play = static _ => StandInScreens.Show(HouseAdvert.OfLandscape(12)),
        },
        new("own-advert-boss", "an advert for the next boss", static () => Screen(new Stagenode()), 1.5f)
        {
            // Takes the outfit from the cast, so the name must exist there: a null from Find would
            // throw when Play runs.
            Play = static _ => StandInScreens.Show(HouseAdvert.OfBoss(new("Bram", "Bram") { Image = StaticAvatars.Boss(Cast.Find("Bram")!.Outfit) }, 20)),
        },
        new("own-advert-board", "an advert for a board that the player can win", static () => Screen(new Stagenode()), 1.5f)
        {
            Play = static _ => StandInScreens.Show(HouseAdvert.OfBoard(new() { Id = "Lagoon", ItemName = "skin.board-lagoon", UnlockLevel = 60 })),
        },
        new("test-advert", "an advert without an advertising network", static () => Screen(new Stagenode()), 1.5f)
        {
            Play = static _ => StandInScreens.Show(null),
        },
        new("piggy-bank", "the piggy bank on the map", static () =>
        {
            // The button is filled before its node goes to Screen, with 100 gems and the full
            // state. The large picture beside it shows the same pig at 500 units, which makes the
            // small one easy to compare.
            var button = new PiggyBankButtonDisplay();
            button.Show(100, isFull: true);
            return Screen(button.Node, new Stagenode("Large", Rect.Around(0, 400, 500, 500)) { new Picture(PiggyArt.Pig) });
        }),
        new("keep-playing", "the last chance in a lost round, with a boost", static () => Screen(KeepPlayingPopup.Build(
            LastChance, lives: 3, cooldown: TimeSpan.Zero, static () => { }, static () => { })), 1.5f),
        new("out-of-lives", "more lives for gems or for an advert", static () => Lives(new(
            IsFull: false, Lives: 0, LivesPack, FreePack: new() { InventoryAmount = 1 },
            TimeToNextAdvert: default, TimeToNextLife: TimeSpan.FromMinutes(12))), 1.5f),
        new("out-of-lives-wait", "the same right after an advert", static () => Lives(new(
            IsFull: false, Lives: 1, LivesPack, FreePack: null, TimeToNextAdvert: TimeSpan.FromSeconds(80), TimeToNextLife: TimeSpan.FromMinutes(12))), 1.5f),
        new("piggy-bank-popup", "the gems in the piggy bank", static () => Screen(PiggyBankPopup.Build(
            72, 100, "$1.99", static () => { }, static () => { })), 1.5f),
        new("piggy-bank-blow", "the hammer is raised for another blow", static () => Screen(new PiggyBankBreakPopup(100, static () => { }).Build()), 1.4f),
        new("piggy-bank-breaks", "the piggy bank breaks", static () => Screen(new PiggyBankBreakPopup(100, static () => { }).Build()), 1.85f),
        new("piggy-bank-broken", "the gems that were in the piggy bank", static () => Screen(new PiggyBankBreakPopup(100, static () => { }).Build()), 3),
        new("rating", "the request to rate the game", static () => Rating(null), 1.5f),
        new("rating-two", "a rating of two stars, with a question about what is missing", static () => Rating(2), 1.5f),
        new("rating-five", "a rating of five stars", static () => Rating(5), .8f),
        new("rating-unread", "a rating of two stars, if nobody would read the player's feedback", static () => Rating(2, isRead: false), .8f),
        new("language", "all languages", static () => Screen(new LanguageMenu().Build(Locale.All, Translator.SetLanguage))),
        new("offers", "wide offers: a sale, one with a time limit, and one with many items", static () => Screen(
            new OfferPanel(
                CombinedText.FromTable("chest.weekend-bundle").ToUpper(),
                [Reward.Gems(200), new(BoostArt.Swap, Numbers.Times(5)), new(TreasureArt.EndlessHeart, Phrases.TimeHours(2))],
                new(Price.Money("$4.99"), isMain: true)) { IsSale = true }.At(Grid.Margin, 200),
            new OfferPanel(
                Phrases.ShopNoAdverts, [new(MenuIcons.NoFilm, Phrases.TimeForever), Reward.Coins(1_250_000), new(BoostArt.Burn, Numbers.Times(100))],
                new(Price.Money("AED 1,299.99")))
            {
                // 75 hours is 3 days and 3 hours, so the time limit spans more than a day. The
                // three panels stand at fixed heights of 200, 800 and 1360; a panel that grows
                // doesn't push down the next one, whose position must then be changed by hand.
                Text = Phrases.ShopNoAdvertsForever, Ends = new(TimeSpan.FromHours(75)),
            }.At(Grid.Margin, 800),
            new OfferPanel(
                CombinedText.FromTable("chest.chest").ToUpper(),
                [
                    Reward.Gems(200), Reward.Coins(60), Reward.Lives(5), new(BoostArt.Swap, CombinedText.Untranslated("×5–10")),
                    new(TreasureArt.EndlessHeart, Phrases.TimeHours(2)),
                ],
                new(Price.Gems(1_250))) { Picture = ChestArt.Closed(ChestLook.Boss) }.At(Grid.Margin, 1360))),
        new("thank-you", "the confirmation of a purchase", static () => Screen(new Stagenode()), 1.5f)
        {
            // Passes four rewards of different kinds in one call, so that the popup has to lay out
            // several at once.
            Play = static _ => ThankYouPopup.ShowPopup(Reward.Gems(400), Reward.Lives(5), Reward.Coins(60), new(BoostArt.Swap, Numbers.Times(3))),
        },
    ];

    /// <summary>
    /// A round lost at 22 to 25, with the opponent exactly on the target. The new target is 35, so
    /// the player would need 13 more points and the opponent 10. As a property it makes a new offer
    /// at each read.
    /// </summary>
    private static KeepPlayingOffer LastChance => new(
        "keep-playing.title", "keep-playing.text-2", new LostRound(Attempt: 1, Target: 25, PlayerScore: 22, OpponentScore: 25), NewTarget: 35, Stones: 20,
        new Powerup("boost_swap"), BoostAmount: 1, InGameSpend.Of(new Currency("jewel", "gem").OfAmount(15)));

    /// <summary>
    /// Shared by both entries about lives, so a change of amount or price shows in both.
    /// </summary>
    private static readonly InventoryPurchase LivesPack = new() { PurchaseType = InventoryPurchase.ForGems, InventoryAmount = 5, GemsValue = 40 };

    /// <summary>
    /// Fills in what the two entries have in common, with callbacks that do nothing; the offer
    /// alone decides whether the popup shows a free pack or a wait for the next advert.
    /// </summary>
    private static IEnumerable<Stagenode> Lives(LivesOffer offer) => Screen(OutOfLivesPopup.Build(offer, null, ("", ""), static _ => { }, static () => { }));

    /// <summary>
    /// Builds the form first and rates it afterwards, as a player would. Null leaves it unrated,
    /// which shows the opening question.
    /// </summary>
    private static IEnumerable<Stagenode> Rating(int? stars, bool isRead = true)
    {
        // The answers are stored by stars minus one: two stars use index 1 and five use index 4.
        // The other places are blank because no entry here gives those ratings; a new entry with,
        // say, three stars needs a text at index 2.
        var texts = new RatingConfigData
        {
            FeedbackCharacterLimit = 250, FeedbackPlaceholderText = "rating.hint", InitialHeaderText = "rating.question",
            RatingHeaderText = ["", "rating.answer-2", "", "", "rating.answer-5"],
        };
        var form = new RatingForm(texts, isRead, close: static () => { });
        var content = form.Build();
        // Runs after Build, so that the rating changes nodes that exist already; the content
        // returned below is the same object.
        if (stars != null) form.ShowRating(stars.Value);
        return Screen(content);
    }

    private static IEnumerable<Stagenode> Settings()
    {
        // Content can be null, so it is read only after Show has been called with the sample
        // options. Music is off and the other options are on, which puts both states of a switch
        // in one picture.
        var popup = new SettingsPopup();
        popup.Show(hasSounds: true, hasMusic: false, vibrates: true, hasTestStore: true, "Qy8vk0D3f9XcP1idtxHEVUy2pDiW");
        return Screen(popup.Content!);
    }

    /// <summary>
    /// Wraps nodes into a full screen, with the backdrop first and the popup last. The reset keeps
    /// services registered for one entry from reaching the next. Arguments are evaluated before the
    /// call, so a popup constructed in the argument list exists before the reset, whereas a lazy
    /// sequence is only run by the spread at the end, after it.
    /// </summary>
    internal static IEnumerable<Stagenode> Screen(params IEnumerable<Stagenode> popup)
    {
        ServicesConfigurationProvider.Reset();
        ServicesConfigurationProvider.Instance.RegisterSceneScopedServicesConfiguration(new NoServices(), -1);
        return [ArtEntries.Backdrop(), NoiseManager.Build(), .. popup];
    }

    /// <summary>
    /// Registers nothing, so that the provider has a configuration after the reset without bringing
    /// in the game's services.
    /// </summary>
    private sealed class NoServices : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry) { }
    }
}
