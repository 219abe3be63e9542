using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session;

/// <summary>Keeps track of the event on screen, and chooses which events to show to the player.</summary>
public interface ILiveEventPopUpManager : IService
{
    /// <summary>Called when the player has closed the thank-you page for an offer.</summary>
    Action? OnThankYouClosed { get; set; }

    /// <summary>Called when an event is shown for the first time, with its type, its variant and its end.</summary>
    Action<LiveEventType, string, DateTime>? OnFirstTimeDisplayed { get; set; }

    /// <summary>The event that is being shown, or the last one that was.</summary>
    LiveEventEndDate CurrentLiveEvent { get; }

    void SetCurrentLiveEvent(LiveEventEndDate liveEvent);

    /// <summary>Makes the running event of this type the current one.</summary>
    void SelectEvent(LiveEventType type);

    /// <summary>Makes the running event that this popup shows the current one.</summary>
    void SelectEvent(PopupMenu popup);

    /// <summary>Returns the popups for unclaimed rewards.</summary>
    IReadOnlyList<PopupMenu> GetOutstandingRewards();

    /// <summary>Returns the popups for events in which something has just changed for the player.</summary>
    IReadOnlyList<PopupMenu> GetNews();

    /// <summary>Chooses the event or offer to show on the map, makes it the current one, and returns its popups.</summary>
    IReadOnlyList<PopupMenu> ChooseEvent();
}
