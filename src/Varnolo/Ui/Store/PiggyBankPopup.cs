using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>What the piggy bank has saved, and the price of the hammer. Who pays sees it break.</summary>
public sealed class PiggyBankPopup : FreshPopup
{
    private readonly Till _till = new();
    private PiggyBankService _piggyBankService = null!;
    private UIService _uiService = null!;

    /// <summary>What has just come out of the bank; 0 while it is whole.</summary>
    private int _won;

    public PiggyBankPopup() => WayOut = Close;

    public override PopupMenu ViewType => PopupMenu.PiggyBank;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _piggyBankService);
        dependencyResolver.Inject(out _uiService);
    }

    protected override void EnableView()
    {
        // It comes back from behind the store's screens too.
        if (_won == 0) _piggyBankService.OnDisplay();
        base.EnableView();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        if (_won > 0) yield return new PiggyBankBreakPopup(_won, Close).Build();
        else yield return Build(_piggyBankService.GetCurrentAmount(), _piggyBankService.GetMaxAmount(), _piggyBankService.GetBreakPrice(), Buy, Close);
    }

    /// <param name="price">Empty while nothing can be bought. An empty bank is not for sale either.</param>
    internal static PopupFrame Build(int saved, int room, string price, Action buy, Action close) => new("PIGGY BANK")
    {
        Hero = PiggyArt.Pig,
        Body =
        [
            new Paragraph(saved >= room ? "It is full! Break it and take the gems." : "Your stars fill it with gems. Break it whenever you like."),
            new RewardSlots(Reward.Gems(saved)),
            new ProgressBar(room, saved, GemArt.Gem),
        ],
        Main = price.Length > 0 && saved > 0 ? new PriceButton(Price.Money(price), buy, isMain: true) : new MainButton("OK", close),
        Close = close,
    };

    private void Buy() => _till.Take(async () =>
    {
        _won = await _piggyBankService.Buy();
        if (_won > 0 && IsShowing) Refresh();
    });

    private void Close()
    {
        _won = 0;
        _uiService.GoBackPopup();
    }
}
