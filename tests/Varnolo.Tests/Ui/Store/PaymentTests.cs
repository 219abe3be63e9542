/*
 * Buys things in a running game by tapping, then checks the popups, the wallet and the shop around
 * the payment. Each test owns a MatchScreen, reads its services and moves its time on with Run and
 * Await. The first test calls PurchaseFlow directly, while the others use a ShopTour to reach the
 * shop, pay or close dialogs. Left alone, StandInAnswers makes the store ask through a dialog, and
 * with StoreAnswer.Buy the payment succeeds without one.
 */
using Stagix;
using Varnolo.Economy.Payments;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.LiveOps.Offers;
using Varnolo.Match.Session;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Store;

public class PaymentTests
{
    /// <summary>The player taps in the store's own dialog. The game shows its popup for pending payments behind it.</summary>
    [Theory]
    [InlineData(typeof(PriceButton), true, PopupMenu.None)]
    [InlineData(typeof(RoundButton), false, PopupMenu.None)]
    [InlineData(typeof(SideButton), false, PopupMenu.PaymentFailed)]
    public async Task The_player_confirms_a_payment_and_sees_if_it_fails(Type button, bool isBought, PopupMenu popupAfterwards)
    {
        using var game = new MatchScreen();
        var ui = game.Get<UIService>();
        var purchases = game.Get<PurchaseFlow>();
        var purchase = default(Task<PurchaseResult>);
        game.Host.Run(async () =>
        {
            await purchases.Initialize();
            // The task is stored instead of awaited, because it completes only after the tap
            // further down.
            purchase = purchases.Buy(
                purchases.ForMoney("com.brivonne.gems1.2.99", ProductType.GemBundle, "default", "test"),
                new RewardItem(RewardItemType.Gem, WalletConst.GemID, 100));
        });
        Stagenode? dialog = null;
        game.Await(() => (dialog = game.Host.Stage.Scenes.Persistent.Roots.FirstOrDefault(static node => node.Name == "Dialog")) != null);
        Assert.Equal(PopupMenu.PaymentPending, ui.CurrentPopup);

        game.Host.Run(1f);
        // Compares exact types, so a button derived from the requested one doesn't match.
        game.Host.Tap(dialog!.AllBelow<Widget>().First(widget => widget.GetType() == button).Node);
        game.Await(() => purchase!.IsCompleted);
        Assert.Equal(isBought, (await purchase!).IsComplete);
        // Expects the full reward or nothing, which relies on a new game starting without gems.
        Assert.Equal(isBought ? 100 : 0, game.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID));
        game.Host.Run(2f);
        Assert.Equal(popupAfterwards, ui.CurrentPopup);
    }

    /// <summary>The button is where the player has just tapped to pay.</summary>
    [Fact]
    public void The_player_can_close_the_thanks_for_a_purchase_immediately()
    {
        using var game = new MatchScreen();
        var tour = new ShopTour(game);
        tour.Enter();
        game.Get<UIService>().ShowPopup(PopupMenu.GemsPurchasePopup);
        game.Host.Run(1);
        game.Host.Tap(game.Popup<GemsPurchasePopup>().Node.AllBelow<PriceButton>().First(static button => button.Price.Text.ToString() == "$2.99").Node);
        game.Await(() => tour.Dialog != null);
        game.Host.Run(1);
        game.Host.Tap(tour.Dialog!.GetBelow<PriceButton>()!.Node);
        // The store's dialog and the thanks are both roots named "Dialog", so only the MainButton
        // tells that the thanks have replaced the payment.
        game.Await(() => tour.Dialog?.GetBelow<MainButton>() != null);
        // The thanks must accept a tap 0.4 seconds after they appear and be gone 0.1 seconds
        // later.
        game.Host.Run(.4f);
        game.Host.Tap(tour.Dialog!.GetBelow<MainButton>()!.Node);
        game.Host.Run(.1f);
        Assert.Null(tour.Dialog);
    }

    /// <summary>During the purchase, the popup for pending payments covers the offer.</summary>
    [Fact]
    public void An_offer_disappears_after_its_purchase()
    {
        using var game = new MatchScreen();
        var tour = new ShopTour(game);
        var ui = game.Get<UIService>();
        // This test doesn't call Enter, so it has to set up the test store itself before the
        // services are initialised.
        tour.Answers.HasTestStore = true;
        tour.Answers.Store = StoreAnswer.Buy;
        game.Host.Run(() => Task.WhenAll(game.Get<IIAPService>().Initialize(), game.Get<StarterPackService>().Initialize()));
        game.Get<ILiveEventPopUpManager>()
            .SetCurrentLiveEvent(new(LiveEventType.StarterPack, "starterPackOffer1", DateTime.UtcNow.AddDays(1), DateTime.UtcNow));
        ui.ShowPopup(PopupMenu.StarterPack);
        game.Host.Run(1);
        game.Tap<StarterPackPopup, PriceButton>();
        tour.CloseThankYou();
        game.Host.Run(2);
        // Leaves time for the offer to come back from beneath the pending popup, which it must not
        // do.
        Assert.Equal(PopupMenu.None, ui.CurrentPopup);
        Assert.Equal(150, game.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID));
    }

    [Fact]
    public void The_shop_remains_usable_during_a_slow_payment()
    {
        using var game = new MatchScreen();
        var tour = new ShopTour(game);
        // The chest bought at the end isn't on sale at low levels, so progress is set before the
        // shop opens.
        game.Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        tour.Enter();
        tour.Answers.Store = StoreAnswer.Slow;
        tour.Pay("$2.99");
        game.AwaitPopup<PaymentPendingPopup>(PopupMenu.PaymentPending);
        // The popup has to exist before its timeout can be cut to zero. It then gives up at once,
        // while the payment is still unanswered.
        game.Popup<PaymentPendingPopup>().Timeout = TimeSpan.Zero;
        game.Await(() => game.Get<UIService>().CurrentPopup == PopupMenu.None);
        // Pays for exactly one chest. The amount and the label tapped next must both match the
        // chest's price in the shop's configuration.
        game.Get<IWalletDataProvider>().AddAmountDeferred(WalletConst.GemID, 500);
        tour.Pay("500");
        tour.OpenChest();
    }
}
