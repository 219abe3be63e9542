using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Tracking;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Store;

/// <summary>Tests offers by accepting and rejecting them with taps in the running game.</summary>
public sealed class OfferPopupTests : IDisposable
{
    private readonly MatchScreen _screen = new();

    private UIService Ui => _screen.Get<UIService>();
    private Lives Lives => _screen.Get<Lives>();
    private IWalletDataProvider Wallet => _screen.Get<IWalletDataProvider>();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void Players_can_get_lives_for_an_advert_or_for_gems()
    {
        var answers = _screen.Get<StandInAnswers>();
        _screen.Get<AdManager>().BeginNow();
        while (Lives.HasLives) Lives.Spend();
        Show<OutOfLivesPopup>(PopupMenu.OutOfLives);
        // Going back has to close the popup without giving a life, so that it can be opened again
        // for the same need.
        _screen.Host.Stage.Input.GoBack();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.None);

        Show<OutOfLivesPopup>(PopupMenu.OutOfLives);
        // A failed advert gives no life and leaves the popup open. The player can therefore try
        // again, and the completed advert then brings exactly one life.
        answers.Advert = AdOutcome.Failed;
        _screen.Tap<OutOfLivesPopup, SideButton>();
        _screen.Host.Run(1);
        Assert.Equal(0, Lives.Count);
        Assert.Equal(PopupMenu.OutOfLives, Ui.CurrentPopup);
        answers.Advert = AdOutcome.Completed;
        _screen.Tap<OutOfLivesPopup, SideButton>();
        _screen.Await(() => Lives.Count == 1 && Ui.CurrentPopup == PopupMenu.None);

        // A player with too few gems can get more and then returns to this popup.
        Wallet.TrySubtractDeferred(WalletConst.GemID, Wallet.GetAmount(WalletConst.GemID));
        Show<OutOfLivesPopup>(PopupMenu.OutOfLives);
        _screen.Tap<OutOfLivesPopup, PriceButton>();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.GemsPurchasePopup);
        Wallet.AddAmountDeferred(WalletConst.GemID, 50);
        _screen.Host.Run(1);
        // Going back from the gem store has to return to the popup for lives, not to an empty
        // screen.
        _screen.Host.Stage.Input.GoBack();
        _screen.AwaitPopup<OutOfLivesPopup>(PopupMenu.OutOfLives);
        _screen.Tap<OutOfLivesPopup, PriceButton>();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.None);
        // The purchase raises the lives from 1 to 6 and takes 40 of the 50 gems. The popup then no
        // longer has a price button.
        Assert.Equal(6, Lives.Count);
        Assert.Equal(10, Wallet.GetAmount(WalletConst.GemID));
        Show<OutOfLivesPopup>(PopupMenu.OutOfLives);
        Assert.Empty(_screen.Popup<OutOfLivesPopup>().Node.AllBelow<PriceButton>());
    }

    /// <summary>The player may keep tapping the button that opens the popup.</summary>
    [Theory]
    [InlineData(PopupMenu.OutOfLives, 0)]
    [InlineData(PopupMenu.OutOfLives, .3f)]
    [InlineData(PopupMenu.BoosterPurchasePopup, .3f)]
    public void Tapping_on_buys_nothing(PopupMenu popup, float pause)
    {
        while (Lives.HasLives) Lives.Spend();
        // With 100 gems the player can afford the offer, so a lack of gems cannot be what stops a
        // purchase.
        Wallet.AddAmountDeferred(WalletConst.GemID, 100);
        var gems = Wallet.GetAmount(WalletConst.GemID);
        Ui.ShowPopup(popup);
        _screen.Await(() => FindGemPrice() != null);
        for (var i = 0; i < 5; i++)
        {
            // The button is looked up again for every tap, because the popup may have replaced it
            // since the last one.
            _screen.Host.Tap(FindGemPrice()!.Node);
            _screen.Host.Run(pause);
            // The popup changes if the player gets another life.
            if (i == 2) Lives.ForceAdd(1);
        }
        // A purchase that was merely delayed would show up within this second.
        _screen.Host.Run(1);
        Assert.Equal(gems, Wallet.GetAmount(WalletConst.GemID));
        Assert.Equal(popup, Ui.CurrentPopup);
    }

    [Fact]
    public void Adverts_pay_gems_again_after_a_cooldown()
    {
        var answers = _screen.Get<StandInAnswers>();
        answers.HasTestStore = false;
        answers.Advert = AdOutcome.Completed;
        _screen.Get<AdManager>().BeginNow();
        var gems = Wallet.GetAmount(WalletConst.GemID);
        // The second round taps again without the long wait. It is refused and leaves the popup
        // open, so the third round goes on in the same popup.
        foreach (var hasWaited in (bool[])[true, false, true])
        {
            if (Ui.CurrentPopup == PopupMenu.None) Show<GemsPurchasePopup>(PopupMenu.GemsPurchasePopup);
            // The 121 seconds are longer than the cooldown, whereas the round without them comes
            // only about 2 seconds after a payment.
            if (hasWaited) _screen.Host.Run(121);
            _screen.Tap<GemsPurchasePopup, PriceButton>();
            _screen.Host.Run(2);
            Assert.Equal(hasWaited ? PopupMenu.None : PopupMenu.GemsPurchasePopup, Ui.CurrentPopup);
        }
        // Two of the three taps pay, with 5 gems each.
        Assert.Equal(gems + 10, Wallet.GetAmount(WalletConst.GemID));
    }

    /// <summary>A remote table may name a picture that this version lacks. The default one is then shown.</summary>
    [Fact]
    public void Config_tables_can_override_the_pictures_of_gem_packs()
    {
        var packs = _screen.Get<IInventoryPurchaseConfigProvider>().Data.Gems;
        // The test writes into the list that the game itself uses. This copy restores it in the
        // finally block, even if a check fails.
        var originalPacks = packs.ToArray();
        try
        {
            // The first card belongs to packs[1], so the second card is packs[2]. Its picture name
            // is unknown, and it falls back to GemArt.Packs[1].
            packs[1] = originalPacks[1] with { ImageKey = "looks" };
            packs[2] = originalPacks[2] with { ImageKey = "unknown" };
            Show<GemsPurchasePopup>(PopupMenu.GemsPurchasePopup);
            Assert.Equal(
                [_screen.Get<IResourceLoadTask<SpriteRepository>>().Resource!.SpriteAssets["looks"], GemArt.Packs[1], GemArt.Packs[2], GemArt.Packs[3]],
                _screen.Popup<GemsPurchasePopup>().Node.AllBelow<Card>().Select(static card => card.PictureNode.GetBelow<Picture>()!.Sprite));
        }
        finally
        {
            packs.Clear();
            packs.AddRange(originalPacks);
        }
    }

    [Fact]
    public void The_piggy_bank_opens_only_after_payment()
    {
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        var bank = _screen.Get<PiggyBankManager>();
        var answers = _screen.Get<StandInAnswers>();
        var gems = Wallet.GetAmount(WalletConst.GemID);
        bank.AddGems(Rank.None, Rank.Two, level: 14);
        // The purchase service has to finish its start before the popup can sell anything.
        _screen.Host.Run(_screen.Get<IIAPService>().Initialize);
        Show<PiggyBankPopup>(PopupMenu.PiggyBank);
        answers.Store = StoreAnswer.Cancel;
        _screen.Tap<PiggyBankPopup, PriceButton>();
        // Even a cancelled payment passes through the pending popup. It then has to return to the
        // bank with its 36 gems and the wallet unchanged.
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.PaymentPending);
        _screen.AwaitPopup<PiggyBankPopup>(PopupMenu.PiggyBank);
        Assert.Equal(36, bank.CurrentAmount);
        Assert.Equal(gems, Wallet.GetAmount(WalletConst.GemID));

        answers.Store = StoreAnswer.Buy;
        _screen.Tap<PiggyBankPopup, PriceButton>();
        // The popup stays open after the payment and changes its button. The gems are already in
        // the wallet by then, and the tap on COLLECT only closes the popup.
        _screen.Await(() => _screen.Popup<PiggyBankPopup>().Node.GetBelow<MainButton>()?.Text.ToString() == "COLLECT");
        // The amount goes back to 30 after the payment, not to 0.
        Assert.Equal(30, bank.CurrentAmount);
        Assert.Equal(gems + 36, Wallet.GetAmount(WalletConst.GemID));
        _screen.Host.Run(1);
        _screen.Tap<PiggyBankPopup, MainButton>();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.None);
    }

    [Fact]
    public void A_starter_pack_is_offered_until_it_is_bought()
    {
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        _screen.Host.Run(_screen.Get<IIAPService>().Initialize);
        var answers = _screen.Get<StandInAnswers>();
        var popUps = _screen.Get<ILiveEventPopUpManager>();
        var gems = Wallet.GetAmount(WalletConst.GemID);
        // The starter pack was selected, but then the player looked at another offer.
        popUps.SelectEvent(LiveEventType.InfiniteLives);
        answers.Store = StoreAnswer.Cancel;
        Show<StarterPackPopup>(PopupMenu.StarterPack);
        _screen.Tap<StarterPackPopup, PriceButton>();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.PaymentPending);
        _screen.AwaitPopup<StarterPackPopup>(PopupMenu.StarterPack);
        var countdown = _screen.Popup<StarterPackPopup>().Node.GetBelow<Countdown>()!;
        Assert.True(countdown.IsCounting);

        // The offer expires while the player is looking at it.
        countdown.TimeLeft = static () => TimeSpan.Zero;
        _screen.Host.Run(1);
        answers.Store = StoreAnswer.Buy;
        _screen.Tap<StarterPackPopup, PriceButton>();
        _screen.Await(() => Wallet.GetAmount(WalletConst.GemID) == gems + 150 && Ui.CurrentPopup == PopupMenu.None);
        // A bought pack cannot be selected again, so the current event becomes None.
        popUps.SelectEvent(LiveEventType.StarterPack);
        Assert.Equal(LiveEventType.None, popUps.CurrentLiveEvent.LiveEventType);
        // Reports reach the session log with a delay, so the test waits for both: one for the
        // cancelled payment and one for the completed purchase.
        _screen.Await(() => FindStartedPurchases().Length == 2);
        Assert.Equal(["starter_pack starterPackOffer1", "starter_pack starterPackOffer1"], FindStartedPurchases());

        // Reads the log in the game's data folder and reduces each started purchase to its source
        // and product name, in the order they were recorded.
        string[] FindStartedPurchases() =>
        [
            .. from report in SessionLogTests.Read(_screen.Host.Stage.DataFolder!)
               where (string?)report["name"] == "ge_purchase_initiate"
               select $"{report["parameters"]!["source"]} {report["parameters"]!["product_name"]}",
        ];
    }

    [Fact]
    public void A_new_offer_introduces_its_button_unless_the_player_accepts_it()
    {
        _screen.Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        _screen.Host.Run(_screen.Get<IIAPService>().Initialize);
        _screen.Get<AdManager>().BeginNow();
        var answers = _screen.Get<StandInAnswers>();
        var popUps = _screen.Get<ILiveEventPopUpManager>();
        List<string> introduced = [];
        // Collects the variants whose first display is announced, so that the test can tell when
        // an offer introduces its button.
        popUps.OnFirstTimeDisplayed += (_, variant, _) => introduced.Add(variant);

        answers.Store = StoreAnswer.Cancel;
        Show<StarterPackPopup>(PopupMenu.StarterPack);
        _screen.Tap<StarterPackPopup, PriceButton>();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.PaymentPending);
        _screen.AwaitPopup<StarterPackPopup>(PopupMenu.StarterPack);
        // The popup gave way to the pending payment for a moment, but that doesn't count as
        // leaving the offer. Only going back afterwards introduces the button.
        Assert.Empty(introduced);
        _screen.Host.Stage.Input.GoBack();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.None);
        Assert.Equal(["starterPackOffer1"], introduced);

        answers.Advert = AdOutcome.Completed;
        // The event is set directly with an end in three hours, so the test doesn't depend on the
        // schedule choosing this offer.
        popUps.SetCurrentLiveEvent(new(LiveEventType.InfiniteLives, "infiniteLivesOffer1", GameClock.UtcNow.AddHours(3), default));
        Show<InfiniteLivesPopup>(PopupMenu.InfiniteLives);
        _screen.Tap<InfiniteLivesPopup, MainButton>();
        // Watching the advert accepts the offer, so closing the confirmation must not introduce a
        // button.
        _screen.AwaitPopup<InfiniteLivesConfirmationPopup>(PopupMenu.InfiniteLivesConfirmationPopup);
        _screen.Host.Stage.Input.GoBack();
        _screen.Await(() => Ui.CurrentPopup == PopupMenu.None);

        answers.Store = StoreAnswer.Buy;
        popUps.SetCurrentLiveEvent(new(LiveEventType.NoAds, "noAdsOffer1", GameClock.UtcNow.AddHours(3), default));
        Show<NoAdsPopup>(PopupMenu.NoAds);
        _screen.Tap<NoAdsPopup, PriceButton>();
        _screen.Await(() => _screen.Get<InterstitialAdsBlockerControl>().AreAdvertsBlocked && Ui.CurrentPopup == PopupMenu.None);
        // Neither of the two accepted offers was added to the list.
        Assert.Equal(["starterPackOffer1"], introduced);
    }

    [Theory]
    [InlineData(typeof(StarterPackOfferController), "starterPackOffer1")]
    [InlineData(typeof(NoAdsPopUpController), "noAdsOffer1")]
    [InlineData(typeof(InfiniteLivesPopUpController), "infiniteLivesOffer1")]
    public void An_offer_outside_the_popup_queue_is_recorded_as_shown(System.Type controllerType, string variant)
    {
        var controller = (LiveEventPopUpController)Activator.CreateInstance(controllerType)!;
        // The controller works only as part of a scene, so it is added to the main one and gets a
        // frame before its first use.
        _screen.Host.Stage.Scenes.Find(MainScene.BuildIndex)!.Add(new Stagenode("Offers") { controller }.Fill());
        _screen.Host.Step();
        List<string> firstDisplays = [];
        _screen.Get<ILiveEventPopUpManager>().OnFirstTimeDisplayed += (_, shown, _) => firstDisplays.Add(shown);
        var end = GameClock.UtcNow.AddHours(3);
        // A variant that the controller doesn't know must show nothing, even when the display is
        // forced.
        controller.ShowOfferPopUp(new(controller.Type, "unknown", end, default), isForced: true);
        Assert.False(controller.IsPopUpActive);
        foreach (var isFirst in (bool[])[true, false])
        {
            controller.ShowOfferPopUp(new(controller.Type, variant, end, default), isForced: false);
            _screen.Host.Run(.5f);
            Assert.True(controller.IsPopUpActive);
            Assert.True(_screen.Get<ILiveEventDataProvider>().HasLiveEventEverDisplayed(variant));
            // During the first display no earlier one is on record, so the lookup gives null. In
            // the second round it finds the first.
            Assert.Equal(!isFirst, _screen.Get<ICoolDownTimerProvider>().FindLastDisplay(variant) != null);
            if (!isFirst) Assert.True(controller.Node.GetBelow<Countdown>()!.IsCounting);
            _screen.Host.Tap(controller.Node.GetBelow<RoundButton>()!.Node);
            Assert.False(controller.IsPopUpActive);
            // The announcement comes once for a variant, so the list still has one entry after the
            // second round.
            Assert.Equal([variant], firstDisplays);
        }
        Assert.NotNull(_screen.Get<ICoolDownTimerProvider>().FindLastDisplay(variant));
    }

    /// <summary>
    /// Searches every scene for a price in gems, so the same test can serve different popups. Gives
    /// null while no such button exists, which the caller uses to wait for the popup.
    /// </summary>
    private PriceButton? FindGemPrice() => _screen.Host.Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<PriceButton>())
        .FirstOrDefault(static button => button.Price.Icon == GemArt.Gem);

    /// <summary>
    /// ShowPopup only requests the popup. Waiting for its view here means that a test can tap its
    /// buttons as soon as this returns.
    /// </summary>
    private void Show<T>(PopupMenu popup) where T : View
    {
        Ui.ShowPopup(popup);
        _screen.AwaitPopup<T>(popup);
    }
}
