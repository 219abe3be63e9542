using Stagix;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Store;

/// <summary>Visits the shop and buys things by tapping.</summary>
sealed class ShopTour(MatchScreen screen)
{
    public StandInAnswers Answers => screen.Get<StandInAnswers>();

    public Stagenode Shop => screen.Host.Stage.Scenes.FindFirst<StoreMenu>()!.Node;

    /// <summary>The dialog above everything else, or null if none is open.</summary>
    public Stagenode? Dialog => screen.Host.Stage.Scenes.Persistent.Roots.FirstOrDefault(static node => node.Name == "Dialog");

    public void Enter(bool sellsForMoney = true, bool hasAdverts = true)
    {
        Answers.HasTestStore = sellsForMoney;
        if (hasAdverts) screen.Get<AdManager>().BeginNow();
        screen.Host.Run(() => Task.WhenAll(
            screen.Get<IIAPService>().Initialize(), screen.Get<StoreChests>().Initialize(), screen.Get<NoAdsShopOffer>().Initialize()));
        screen.Get<UIService>().GoToMenu(GameMenu.Store);
        screen.Await(() => screen.Host.Stage.Scenes.FindFirst<StoreMenu>()?.IsShowing == true);
    }

    /// <summary>Taps the first or last offer with the given price.</summary>
    public void Pay(string price, bool last = false)
    {
        screen.Await(() => screen.Get<UIService>().CurrentPopup == PopupMenu.None);
        screen.Host.Run(.6f);
        var buttons = Shop.AllBelow<PriceButton>().Where(button => button.Price.Text.ToString() == price);
        screen.Host.Tap((last ? buttons.Last() : buttons.First()).Node);
    }

    /// <summary>Closes the dialog that thanks the player for a purchase.</summary>
    public void CloseThankYou()
    {
        AwaitPaid(() => Dialog != null);
        screen.Host.Run(1);
        screen.Host.Tap(Dialog!.GetBelow<MainButton>()!.Node);
    }

    /// <param name="place">Where the player taps. Null for the middle of the screen.</param>
    /// <param name="interval">The number of seconds between two taps.</param>
    public void OpenChest(Stagenode? place = null, float interval = .3f)
    {
        var chestDisplay = screen.Host.Stage.Scenes.FindFirst<GachaBoxOpenDisplay>()!;
        AwaitPaid(() => chestDisplay.IsShowingGachaBoxOpening);
        for (var end = Environment.TickCount64 + 30_000; chestDisplay.IsShowingGachaBoxOpening && Environment.TickCount64 < end; screen.Host.Run(interval))
            screen.Host.Tap(place ?? chestDisplay.Node);
        Assert.False(chestDisplay.IsShowingGachaBoxOpening);
    }

    /// <summary>
    /// Waits for the result of a payment. Sleeps while it's pending, because game time runs faster than real time and the wait would end before the payment is
    /// saved.
    /// </summary>
    public void AwaitPaid(Func<bool> condition) => screen.Await(() =>
    {
        if (screen.Get<UIService>().CurrentPopup == PopupMenu.PaymentPending) Thread.Sleep(10);
        return condition();
    });
}
