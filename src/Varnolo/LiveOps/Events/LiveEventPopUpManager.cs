using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Events;

/// <summary>Keeps track of the event on screen, and selects the one that is shown when the player enters the map.</summary>
internal sealed partial class LiveEventPopUpManager() : BaseService(autoInitialize: false), ILiveEventPopUpManager
{
    [Injected] private partial LiveEventKinds Kinds { get; }
    [Injected] private partial ILiveOpsService LiveOpsService { get; }
    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial GachaManager GachaManager { get; }

    public Action? OnThankYouClosed { get; set; }
    public Action<LiveEventType, string, DateTime>? OnFirstTimeDisplayed { get; set; }
    public LiveEventEndDate CurrentLiveEvent { get; private set; }

    public void SetCurrentLiveEvent(LiveEventEndDate liveEvent) => CurrentLiveEvent = liveEvent;

    /// <summary>Sets the current event to the one that a popup belongs to.</summary>
    public void UpdateCurrentLiveEventForEventType(PopupMenu popup)
    {
        var shownKind = Kinds.All.FirstOrDefault(kind => kind.Popups.Contains(popup));
        UpdateCurrentLiveEventForEventType(shownKind?.Type ?? LiveEventType.None);
    }

    /// <summary>Sets the current event to the one of this type that is running, if there is one.</summary>
    public void UpdateCurrentLiveEventForEventType(LiveEventType type)
    {
        LiveOpsService.GetVariantForLiveEventTypeNoCoolDown(type, out var liveEvent);
        CurrentLiveEvent = liveEvent;
    }

    public IReadOnlyList<PopupMenu> GetOutstandingRewards()
    {
        var popups = new List<PopupMenu>();
        foreach (var kind in Kinds.All)
            if (kind.Reward.IsWaiting()) popups.Add(kind.Reward.Popup);
        if (GachaManager.IsStarTutorialOn) popups.Add(PopupMenu.StarChestTutorialPopup);
        return popups;
    }

    public IReadOnlyList<PopupMenu> GetNews() => Tournaments.HasPlayerEnteredTournament() ? Tournaments.TryGetTournamentAccessPointPopups() : [];

    /// <summary>Returns the popups of the event to show when a menu opens, and makes it the current event.</summary>
    public IReadOnlyList<PopupMenu> GetEligibleLiveEvent(GameMenu menu)
    {
        const SurfacingTriggerType Trigger = SurfacingTriggerType.MainMenuHome;
        if (menu != GameMenu.Saga || !LiveOpsService.GetLiveEventForTrigger(Trigger, out var liveEvent)) return [];
        CurrentLiveEvent = liveEvent;
        return Kinds.Find(liveEvent.LiveEventType)?.Surface(Trigger) ?? [];
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
