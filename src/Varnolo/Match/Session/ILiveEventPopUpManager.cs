using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session;

/// <summary>Which event is on screen, and which one greets the player.</summary>
public interface ILiveEventPopUpManager : IService
{
    /// <summary>The player has been thanked for what he took of an offer.</summary>
    Action? OnThankYouClosed { get; set; }

    /// <summary>An event was shown for the first time: its kind, its variant and its end.</summary>
    Action<LiveEventType, string, DateTime>? OnFirstTimeDisplayed { get; set; }

    /// <summary>The event that is being shown, or was last.</summary>
    LiveEventEndDate CurrentLiveEvent { get; }

    void SetCurrentLiveEvent(LiveEventEndDate liveEvent);

    /// <summary>Makes the event behind a popup the current one.</summary>
    void UpdateCurrentLiveEventForEventType(PopupMenu popup);
    void UpdateCurrentLiveEventForEventType(LiveEventType type);

    /// <summary>The popups of rewards that wait for the player.</summary>
    IReadOnlyList<PopupMenu> GetOutstandingRewards();

    /// <summary>The popups by which an event tells what has just changed for the player.</summary>
    IReadOnlyList<PopupMenu> GetNews();

    /// <summary>The popups of the event or offer that greets the player in a menu. It becomes the current one.</summary>
    IReadOnlyList<PopupMenu> GetEligibleLiveEvent(GameMenu menu);
}
