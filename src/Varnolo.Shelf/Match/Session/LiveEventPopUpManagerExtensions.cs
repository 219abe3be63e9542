using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session;

/// <summary>Other names for members of <see cref="ILiveEventPopUpManager"/>.</summary>
public static class LiveEventPopUpManagerExtensions
{
    public static void UpdateCurrentLiveEventForEventType(this ILiveEventPopUpManager popups, LiveEventType type) => popups.SelectEvent(type);
    public static void UpdateCurrentLiveEventForEventType(this ILiveEventPopUpManager popups, PopupMenu popup) => popups.SelectEvent(popup);

    /// <summary>Not only returns popups, but also changes the current event.</summary>
    public static IReadOnlyList<PopupMenu> GetEligibleLiveEvent(this ILiveEventPopUpManager popups, GameMenu menu) => popups.ChooseEvent(menu);
}
