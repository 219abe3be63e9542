using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Events;

/// <summary>About an event that may be over before its popup comes: an empty one leaves by itself.</summary>
internal abstract partial class EventPopup : FreshPopup
{
    [Injected] protected partial UIService UIService { get; }

    protected EventPopup() => WayOut = Leave;

    protected void Leave() => UIService.GoBackPopup();

    protected override void UpdateView()
    {
        if (Content!.Children.Count == 0) Leave();
    }
}
