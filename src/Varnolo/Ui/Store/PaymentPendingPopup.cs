using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Prevents a second purchase while the store is busy. Closes after a timeout; late purchases are still delivered.</summary>
internal sealed partial class PaymentPendingPopup : View, IView<PopupMenu>
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial PaymentManager PaymentManager { get; }

    private long _since;

    public PaymentPendingPopup() => Content = new PopupFrame(Phrases.PaymentPending)
    {
        Hero = BoostArt.Tile(ColorScheme.Sun, MenuIcons.Clock), Body = [new Paragraph(Phrases.PaymentPendingText), new WaitingStones()],
    };

    public PopupMenu ViewType => PopupMenu.PaymentPending;

    /// <summary>How long to wait for the store, in real time instead of stage time, because the store runs outside the game.</summary>
    public TimeSpan Timeout { get; set; } = TimeSpan.FromSeconds(20);

    public override bool GoBack() => true;

    protected override void EnableView()
    {
        _since = GameClock.Instance.GetTimestamp();
        base.EnableView();
    }

    /// <summary>Closes the popup after the timeout, which only starts when the player has left the store's own dialog.</summary>
    protected override void UpdateView()
    {
        if (Dialog.IsOpen) _since = GameClock.Instance.GetTimestamp();
        if (GameClock.Instance.GetElapsedTime(_since) < Timeout) return;
        UIService.GoBackPopup();
        PaymentManager.StopWaiting();
    }
}
