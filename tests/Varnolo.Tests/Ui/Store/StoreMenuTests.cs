/*
 * Taps through the shop of a running game and compares the wallet, lives, adverts and visible
 * prices with the shop's configuration. A test first sets the saved progress, because that decides
 * which offers appear, then enters through ShopTour and chooses how payments or adverts are
 * answered. Pay starts a purchase, and CloseThankYou or OpenChest must finish it before the next
 * one, since Pay waits only for popups to close. Expected prices come mostly from the
 * configuration, but those in dollars are literals.
 */
using Stagix;
using Varnolo.Debug.Cheats;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Tracking;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Store;

/// <summary>Tests the shop in the running game by tapping.</summary>
public sealed class StoreMenuTests : IDisposable
{
    /// <summary>
    /// xUnit creates an instance of the class for each test case, so wallet and progress start
    /// afresh in this new game.
    /// </summary>
    private readonly MatchScreen _screen = new();
    private readonly ShopTour _tour;

    /// <summary>
    /// Assigned here because a field initialiser can't refer to another instance field.
    /// </summary>
    public StoreMenuTests() => _tour = new(_screen);

    private SaveGameManager Save => _screen.Get<SaveGameManager>();
    /// <summary>
    /// Read from the wallet at each access, so a balance to compare with later must be copied into
    /// a local first.
    /// </summary>
    private int Gems => _screen.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID);
    private int ChestPrice => _screen.Get<IStoreConfigProvider>().GetStoreData().PowerupBox.Price;
    private InventoryPurchaseConfigState Options => _screen.Get<IInventoryPurchaseConfigProvider>().Data;

    public void Dispose() => _screen.Dispose();

    /// <summary>
    /// Takes the first option in configuration order that costs gems, and throws if there is none.
    /// </summary>
    private static InventoryPurchase FindForGems(List<InventoryPurchase> options) =>
        options.First(static option => option.PurchaseType == InventoryPurchase.ForGems);

    [Fact]
    public void Everything_in_the_shop_can_be_bought()
    {
        Save.MainSagaProgression.NextLevel = 20;
        _tour.Enter();
        _tour.Answers.Store = StoreAnswer.Buy;
        _tour.Pay("$2.99");
        _tour.CloseThankYou();
        Assert.Equal(100, Gems);

        // Adds exactly the price to the 100 gems already there, so the balance must return to 100
        // once the box is open.
        _screen.Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, ChestPrice);
        _tour.Pay($"{ChestPrice}");
        _tour.OpenChest();
        Assert.Equal(100, Gems);
        var gemsBefore = Gems;
        // Several offers cost $4.99. Pay taps the first of them, which is the bundle of the day.
        _tour.Pay("$4.99");
        _tour.OpenChest();
        // Compares with the minimum, so this holds only while the chest gives no more gems than
        // that.
        Assert.Equal(gemsBefore + _screen.Get<StoreChests>().GetBundleOfTheDay()!.Chest.MinJewels, Gems);
        Assert.True(_screen.Get<Lives>().IsInfinite);

        // A skipped advert gives no chest and starts no cooldown, so the same FREE button can be
        // tapped again for the completed one.
        _tour.Answers.Advert = AdOutcome.Skipped;
        _tour.Pay("FREE");
        _screen.Host.Run(1);
        Assert.False(_screen.Get<AdCounterService>().IsOnCooldown);
        _tour.Answers.Advert = AdOutcome.Completed;
        _tour.Pay("FREE");
        _tour.OpenChest();
        Assert.True(_screen.Get<AdCounterService>().IsOnCooldown);
    }

    /// <summary>Many players are still tapping when they have seen everything in a chest.</summary>
    [Theory]
    [InlineData(.3f, 5)]
    [InlineData(.8f, 2)]
    public void Taps_too_many_buy_nothing(float interval, int count)
    {
        Save.MainSagaProgression.NextLevel = 20;
        _tour.Enter();
        // Enough for two chests, so that a surplus tap could really buy the second one and would
        // show in the balance.
        _screen.Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, 2 * ChestPrice);
        _tour.Pay($"{ChestPrice}");
        var price = _tour.Shop.AllBelow<PriceButton>().First(button => button.Price.Text.ToString() == $"{ChestPrice}").Node;
        // Opens the chest by tapping where its price is, as a player does who keeps tapping the
        // same spot.
        _tour.OpenChest(price, interval);
        var gems = Gems;
        // Goes on for about 1.5 seconds after the chest has closed: 5 taps at 0.3 seconds, or 2 at
        // 0.8.
        for (var taps = 0; taps < count; taps++)
        {
            _screen.Host.Tap(price);
            _screen.Host.Run(interval);
        }
        Assert.Equal(gems, Gems);
    }

    [Fact]
    public void Boosts_and_lives_cost_gems_if_real_money_purchases_are_unavailable()
    {
        Save.MainSagaProgression.NextLevel = 20;
        // With no lives left, the count after the purchase equals the amount bought.
        var lives = _screen.Get<Lives>();
        while (lives.HasLives) lives.Spend();
        var life = FindForGems(Options.Lives);
        var boost = FindForGems(Options.Boosts);
        _screen.Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, life.GemsValue + boost.GemsValue);
        var gems = Gems;
        _tour.Enter(sellsForMoney: false);
        // Position zero is the end of the shop, where the offers for gems are. They must be in
        // view to be tapped.
        _tour.Shop.GetBelow<ScrollView>()!.NormalizedPosition = default;
        _tour.Pay($"{life.GemsValue}");
        _tour.CloseThankYou();
        Assert.Equal(life.InventoryAmount, lives.Count);
        Assert.Equal(gems - life.GemsValue, Gems);

        // Players with full lives can't buy any, so the first price belongs to a boost.
        _tour.Shop.GetBelow<ScrollView>()!.NormalizedPosition = default;
        _tour.Pay($"{boost.GemsValue}");
        _tour.CloseThankYou();
        // An unchanged number of lives proves that the second tap bought the boost, even if both
        // cost the same.
        Assert.Equal(life.InventoryAmount, lives.Count);
        Assert.Equal(gems - life.GemsValue - boost.GemsValue, Gems);
        Assert.Equal(boost.InventoryAmount, _screen.Get<IWalletDataProvider>().GetAmount($"{boost.BoostId}_item"));
    }

    /// <summary>A chest that the player can't afford leads to the gem offers, whose bundle contains enough gems.</summary>
    [Fact]
    public void Tapping_a_chest_the_player_cannot_afford_opens_the_gem_offer()
    {
        Save.MainSagaProgression.NextLevel = 20;
        _tour.Enter();
        _tour.Answers.Store = StoreAnswer.Buy;
        // Leaves the player 100 gems short. At a price of 500, that's a balance of 400.
        _screen.Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, ChestPrice - 100);
        _tour.Pay($"{ChestPrice}");
        _screen.AwaitPopup<GemsPurchasePopup>(PopupMenu.GemsPurchasePopup);
        _screen.Host.Run(.5f);
        _screen.Tap<GemsPurchasePopup, PriceButton>();
        _tour.OpenChest();
        Assert.Equal(ChestPrice - 100 + _screen.Get<StoreChests>().GetGemBundle()!.Chest.MinJewels, Gems);
        // Succeeds only if the bundle gave at least the 100 missing gems.
        _tour.Pay($"{ChestPrice}");
        _tour.OpenChest();
    }

    [Fact]
    public void Players_who_have_seen_an_advert_can_pay_to_remove_adverts()
    {
        Save.MainSagaProgression.NextLevel = 20;
        Save.InterstitialNoAdsData.SavedFirstWatchedInterstitial();
        _tour.Enter();
        _tour.Answers.Store = StoreAnswer.Buy;
        _tour.Shop.GetBelow<ScrollView>()!.NormalizedPosition = default;
        _screen.Host.Run(.2f);
        // The bundle of the day and a gem offer cost $4.99 too, so the offer to remove adverts is
        // found as the last one.
        _tour.Pay("$4.99", last: true);
        _tour.CloseThankYou();
        // Moments after the purchase, slightly less than 30 days remain, and the incomplete hour
        // is dropped.
        Assert.Equal("29d 23h", _screen.Get<InterstitialAdsBlockerControl>().GetNoAdsOfferTimeRemaining());
        // The report may reach the log later than the purchase, so the log is read again until it
        // contains it.
        _screen.Await(() => SessionLogTests.Read(_screen.Host.Stage.DataFolder!).Any(static report => (string?)report["name"] == "Purchased_noadspack"));
    }

    /// <summary>Players who come for cosmetics see the cosmetic chests first. A chest that's missing from the tables can't be bought.</summary>
    [Fact]
    public void The_shop_opens_at_the_cosmetic_chests_on_request()
    {
        var offers = _screen.Get<IStoreConfigProvider>().GetStoreData().CosmeticChests;
        var originalOffer = offers[0];
        try
        {
            // Changes the list that the provider hands out, hence the finally block. The with
            // expression makes a copy, so the original offer stays intact for restoring.
            offers[0] = originalOffer with { Enabled = true, ChestName = "nowhere" };
            Save.MainSagaProgression.NextLevel = 20;
            Assert.True(_screen.Get<StoreChests>().IsCosmeticChestAvailable);
            // Set before Enter, because it decides where the shop is scrolled to when it opens.
            _screen.Get<StoreChests>().IsCosmeticChestWanted = true;
            _tour.Enter();
            _screen.Host.Run(1);
            Assert.InRange(_tour.Shop.GetBelow<ScrollView>()!.NormalizedPosition.Y, 0, .05f);
            // The cosmetic chests come last in the shop: first the one with the unknown name,
            // which is disabled, then one that can be bought.
            Assert.Equal([false, true], _tour.Shop.AllBelow<PriceButton>().TakeLast(2).Select(static button => button.IsInteractable));
        }
        finally
        {
            offers[0] = originalOffer;
        }
    }

    /// <summary>In the expected prices, {0} stands for the price of a chest in gems, {1} for that of lives and {2} for that of boosts.</summary>
    [Theory]
    [InlineData(5, true, "$4.99 $2.99 $4.99 $9.99 $19.99 LATER")]
    [InlineData(11, true, "$4.99 $2.99 $4.99 $9.99 $19.99 LATER {0}")]
    [InlineData(5, false, "LATER {1}")]
    [InlineData(11, false, "LATER {0} {1} {2}")]
    public void The_shop_shows_only_offers_available_to_the_player(int nextLevel, bool sellsForMoney, string prices)
    {
        Save.MainSagaProgression.NextLevel = nextLevel;
        // Lives are offered only to players who lack some.
        _screen.Get<Lives>().Spend();
        // Without adverts, the button of the free chest reads LATER instead of FREE.
        _tour.Enter(sellsForMoney, hasAdverts: false);
        // Format ignores arguments without a placeholder, so a row names only the prices it
        // expects. The order of the buttons counts as well.
        Assert.Equal(
            string.Format(prices, ChestPrice, FindForGems(Options.Lives).GemsValue, FindForGems(Options.Boosts).GemsValue),
            string.Join(' ', _tour.Shop.AllBelow<PriceButton>().Select(static button => button.Price.Text)));
    }
}
