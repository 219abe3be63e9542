using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Keeps the player from buying twice while the store works. It does not keep him for ever: what is paid later arrives all the same.</summary>
internal sealed partial class PaymentPendingPopup : View, IView<PopupMenu>
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial PaymentManager PaymentManager { get; }

    private long _since;

    public PaymentPendingPopup() => Content = new PopupFrame(Phrases.PaymentPending)
    {
        Hero = BoostArt.Tile(Coat.Sun, Signs.Clock), Body = [new Paragraph(Phrases.PaymentPendingText), new WaitingStones()],
    };

    public PopupMenu ViewType => PopupMenu.PaymentPending;

    /// <summary>The store lives outside the game, so this is no time of the stage.</summary>
    public TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(20);

    public override bool GoBack() => true;

    protected override void EnableView()
    {
        _since = GameClock.Instance.GetTimestamp();
        base.EnableView();
    }

    /// <summary>Whoever still thinks about it in the store's sheet has all the time in the world.</summary>
    protected override void UpdateView()
    {
        if (Dialog.IsOpen) _since = GameClock.Instance.GetTimestamp();
        if (GameClock.Instance.GetElapsedTime(_since) < Patience) return;
        UIService.GoBackPopup();
        PaymentManager.StopWaiting();
    }
}
