using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Events;

/// <summary>The base class of popups about events. If the event is over before the popup appears, the popup is empty and closes itself.</summary>
internal abstract partial class EventPopup : FreshPopup
{
    [Injected] protected partial UIService UIService { get; }
    [Injected] protected partial ILiveEventPopUpManager PopUps { get; }

    protected EventPopup(LiveEventType type = LiveEventType.None)
    {
        Type = type;
        OnDismiss = Leave;
    }

    /// <summary>The type of event that the popup is for, or None if it doesn't depend on the current event.</summary>
    protected LiveEventType Type { get; }

    protected void Leave() => UIService.GoBackPopup();

    protected override void EnableView()
    {
        // Another event may have become the current one since this popup was requested.
        if (Type != LiveEventType.None && PopUps.CurrentLiveEvent.LiveEventType != Type) PopUps.SelectEvent(Type);
        base.EnableView();
    }

    protected override void UpdateView()
    {
        if (Content!.Children.Count == 0) Leave();
    }
}
