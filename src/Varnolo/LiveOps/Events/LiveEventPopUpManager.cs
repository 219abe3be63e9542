using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Events;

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

    /// <summary>The popups of the event that greets the player in a menu.</summary>
    IReadOnlyList<PopupMenu> GetEligibleLiveEvent(GameMenu menu);
}

/// <summary>Knows which event is on screen, and which one greets the player on the map.</summary>
public sealed partial class LiveEventPopUpManager() : BaseService(autoInitialize: false), ILiveEventPopUpManager
{
    private static readonly (PopupMenu Popup, LiveEventType Type)[] Popups =
    [
        (PopupMenu.StarterPack, LiveEventType.StarterPack), (PopupMenu.NoAds, LiveEventType.NoAds), (PopupMenu.InfiniteLives, LiveEventType.InfiniteLives),
        (PopupMenu.StreakFusionMain, LiveEventType.StreakFusion), (PopupMenu.StreakFusionReward, LiveEventType.StreakFusion),
    ];

    [Injected] private partial ILiveOpsService LiveOpsService { get; }
    [Injected] private partial GachaManager GachaManager { get; }

    public Action? OnThankYouClosed { get; set; }
    public Action<LiveEventType, string, DateTime>? OnFirstTimeDisplayed { get; set; }
    public LiveEventEndDate CurrentLiveEvent { get; private set; }

    public void SetCurrentLiveEvent(LiveEventEndDate liveEvent) => CurrentLiveEvent = liveEvent;

    public void UpdateCurrentLiveEventForEventType(PopupMenu popup) => UpdateCurrentLiveEventForEventType(Array.Find(Popups, row => row.Popup == popup).Type);

    public void UpdateCurrentLiveEventForEventType(LiveEventType type)
    {
        LiveOpsService.GetVariantForLiveEventTypeNoCoolDown(type, out var liveEvent);
        CurrentLiveEvent = liveEvent;
    }

    public IReadOnlyList<PopupMenu> GetEligibleLiveEvent(GameMenu menu)
    {
        // Who is about to open his first star chest has enough to look at.
        if (menu != GameMenu.Saga || GachaManager.IsStarTutorialOn || !LiveOpsService.GetLiveEventForMap(out var liveEvent)) return [];
        CurrentLiveEvent = liveEvent;
        return [.. Popups.Where(row => row.Type == liveEvent.LiveEventType).Take(1).Select(static row => row.Popup)];
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
