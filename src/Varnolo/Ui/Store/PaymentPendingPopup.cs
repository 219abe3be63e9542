using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Keeps the player from buying twice while the store works. It does not keep him for ever: what is paid later arrives all the same.</summary>
public sealed class PaymentPendingPopup : View, IView<PopupMenu>
{
    private const double Patience = 20;

    private UIService _uiService = null!;
    private PaymentManager _paymentManager = null!;
    private double _deadline;

    public PaymentPendingPopup() => Content = new PopupFrame("ONE MOMENT") { Body = [new Paragraph("The store is taking care of your purchase.")] };

    public PopupMenu ViewType => PopupMenu.PaymentPending;

    public override bool GoBack() => true;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _paymentManager);
    }

    protected override void EnableView()
    {
        _deadline = Stage.Clock.UnscaledTime + Patience;
        base.EnableView();
    }

    /// <summary>Whoever still thinks about it in the store's sheet has all the time in the world.</summary>
    protected override void UpdateView()
    {
        if (Dialog.IsOpen) _deadline = Stage.Clock.UnscaledTime + Patience;
        if (Stage.Clock.UnscaledTime < _deadline) return;
        _deadline = double.PositiveInfinity;
        _uiService.GoBackPopup();
        _paymentManager.StopWaiting();
    }
}
