using Stagix;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Store;

/// <summary>The shop in the running game, by taps.</summary>
public sealed class StoreMenuTests : IDisposable
{
    private readonly MatchScreen _screen = new();

    private SaveGameManager Save => _screen.Get<SaveGameManager>();
    private IWalletDataProvider Wallet => _screen.Get<IWalletDataProvider>();
    private int Gems => Wallet.GetAmount(WalletConst.GemID);
    private Stagenode Shop => _screen.Host.Stage.Scenes.FindFirst<StoreMenu>()!.Node;

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void Everything_on_the_shelves_can_be_bought()
    {
        var answers = Open(nextLevel: 20);
        answers.Store = StoreAnswer.Buy;
        Pay("$2.99");
        _screen.Await(() => Thanks != null);
        _screen.Host.Run(1);
        _screen.Host.Tap(Thanks!.GetBelow<MainButton>()!.Node);
        Assert.Equal(100, Gems);

        Pay("30");
        OpenChest();
        Assert.InRange(Gems, 72, 75);
        var before = Gems;
        Pay("$4.99");
        OpenChest();
        Assert.Equal(before + _screen.Get<StoreChests>().GetBundleOfTheDay()!.Chest.MinJewels, Gems);
        Assert.True(_screen.Get<Lives>().IsInfinite);

        answers.Advert = AdOutcome.Skipped;
        Pay("FREE");
        _screen.Host.Run(1);
        Assert.False(_screen.Get<AdCounterService>().IsOnCooldown);
        answers.Advert = AdOutcome.Completed;
        Pay("FREE");
        OpenChest();
        Assert.True(_screen.Get<AdCounterService>().IsOnCooldown);
    }

    [Fact]
    public void Who_has_seen_an_advert_can_buy_himself_free_of_them()
    {
        Save.InterstitialNoAdsData.SavedFirstWatchedInterstitial();
        Open(nextLevel: 20).Store = StoreAnswer.Buy;
        Shop.GetBelow<ScrollView>()!.NormalizedPosition = default;
        _screen.Host.Run(.2f);
        Pay("$4.99", last: true);
        _screen.Await(() => Thanks != null);
        Assert.Equal("29d 23h", _screen.Get<InterstitialAdsBlockerControl>().GetNoAdsOfferTimeRemaining());
    }

    [Theory]
    [InlineData(5, true, "$4.99 $2.99 $4.99 $9.99 $19.99 LATER")]
    [InlineData(11, true, "$4.99 $2.99 $4.99 $9.99 $19.99 LATER 30")]
    [InlineData(5, false, "LATER")]
    [InlineData(11, false, "LATER 30")]
    public void The_shelves_hold_what_is_for_this_player(int nextLevel, bool sellsForMoney, string prices)
    {
        Open(nextLevel, sellsForMoney, hasAdverts: false);
        Assert.Equal(prices, string.Join(' ', Shop.AllBelow<PriceButton>().Select(static button => button.Price.Text)));
    }

    private Stagenode? Thanks => _screen.Host.Stage.Scenes.Persistent.Roots.FirstOrDefault(static node => node.Name == "Dialog");

    private StandInAnswers Open(int nextLevel, bool sellsForMoney = true, bool hasAdverts = true)
    {
        var answers = _screen.Get<StandInAnswers>();
        answers.HasTestStore = sellsForMoney;
        Save.MainSagaProgression.NextLevel = nextLevel;
        if (hasAdverts) _screen.Get<AdManager>().BeginNow();
        _screen.Host.Run(() => Task.WhenAll(_screen.Get<IIAPService>().Initialize(), _screen.Get<StoreChests>().Initialize(), _screen.Get<NoAdsShopOffer>().Initialize()));
        _screen.Get<UIService>().GoToMenu(GameMenu.Store);
        _screen.Await(() => _screen.Host.Stage.Scenes.FindFirst<StoreMenu>()?.IsShowing == true);
        return answers;
    }

    private void Pay(string price, bool last = false)
    {
        _screen.Await(() => _screen.Get<UIService>().CurrentPopup == PopupMenu.None);
        _screen.Host.Run(.5f);
        var buttons = Shop.AllBelow<PriceButton>().Where(button => button.Price.Text == price);
        _screen.Host.Tap((last ? buttons.Last() : buttons.First()).Node);
    }

    private void OpenChest()
    {
        var show = _screen.Host.Stage.Scenes.FindFirst<GachaBoxOpenDisplay>()!;
        _screen.Await(() => show.IsShowingGachaBoxOpening);
        for (var end = DateTime.UtcNow.AddSeconds(30); show.IsShowingGachaBoxOpening && DateTime.UtcNow < end; _screen.Host.Run(.3f)) _screen.Host.Tap(show.Node);
        Assert.False(show.IsShowingGachaBoxOpening);
    }
}
