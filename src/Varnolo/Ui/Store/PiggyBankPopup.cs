using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Shows the gems in the piggy bank and the price for breaking it. After the payment, the player sees it break.</summary>
internal sealed partial class PiggyBankPopup : FreshPopup
{
    private readonly PaymentGuard _paymentGuard = new();

    [Injected] private partial PiggyBankService PiggyBankService { get; }
    [Injected] private partial UIService UIService { get; }

    /// <summary>The number of gems from the broken bank, or 0 while the bank is intact.</summary>
    private int _gemsWon;

    public PiggyBankPopup() => OnDismiss = Close;

    public override PopupMenu ViewType => PopupMenu.PiggyBank;

    protected override void EnableView()
    {
        // Don't log the offer again if the bank is already broken. The view is also enabled when a store screen in front of it closes.
        if (_gemsWon == 0) PiggyBankService.OnDisplay();
        base.EnableView();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        if (_gemsWon > 0) yield return new PiggyBankBreakPopup(_gemsWon, Close).Build();
        else yield return Build(PiggyBankService.GetCurrentAmount(), PiggyBankService.GetMaxAmount(), PiggyBankService.GetBreakPrice(), Buy, Close);
    }

    /// <param name="price">The price, or an empty string if purchases are unavailable. The player can't buy an empty bank either.</param>
    internal static PopupFrame Build(int saved, int capacity, string price, Action buy, Action close) => new(Phrases.PiggyTitle)
    {
        Hero = PiggyArt.Pig,
        Body =
        [
            new Paragraph(saved >= capacity ? Phrases.PiggyIsFull : Phrases.PiggyText),
            new RewardSlots(Reward.Gems(saved)),
            new ProgressBar(capacity, saved, GemArt.Gem),
        ],
        Main = price.Length > 0 && saved > 0 ? new PriceButton(Price.Money(price), buy, isMain: true) : new MainButton(Phrases.ButtonOk, close),
        Close = close,
    };

    private void Buy() => _paymentGuard.Run(async () =>
    {
        _gemsWon = await PiggyBankService.Buy();
        if (_gemsWon > 0 && IsShowing) Refresh();
    });

    private void Close()
    {
        _gemsWon = 0;
        UIService.GoBackPopup();
    }
}
