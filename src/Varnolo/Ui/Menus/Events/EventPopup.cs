using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Events;

/// <summary>The base class of popups about events. The event may be over before its popup appears: an empty popup closes itself.</summary>
internal abstract partial class EventPopup : FreshPopup
{
    [Injected] protected partial UIService UIService { get; }
    [Injected] protected partial ILiveEventPopUpManager PopUps { get; }

    protected EventPopup(LiveEventType type = LiveEventType.None)
    {
        Type = type;
        OnDismiss = Leave;
    }

    /// <summary>The event or offer that the popup is for. None if it doesn't depend on the current event.</summary>
    protected LiveEventType Type { get; }

    protected void Leave() => UIService.GoBackPopup();

    protected override void EnableView()
    {
        // The player may have looked at another event since this one was chosen.
        if (Type != LiveEventType.None && PopUps.CurrentLiveEvent.LiveEventType != Type) PopUps.UpdateCurrentLiveEventForEventType(Type);
        base.EnableView();
    }

    protected override void UpdateView()
    {
        if (Content!.Children.Count == 0) Leave();
    }
}
