using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Events;

/// <summary>About an event that may be over before its popup comes: an empty one leaves by itself.</summary>
internal abstract partial class EventPopup : FreshPopup
{
    [Injected] protected partial UIService UIService { get; }
    [Injected] protected partial ILiveEventPopUpManager PopUps { get; }

    protected EventPopup(LiveEventType type = LiveEventType.None)
    {
        Type = type;
        WayOut = Leave;
    }

    /// <summary>What it invites to or offers; none where it knows by itself what it tells of.</summary>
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
