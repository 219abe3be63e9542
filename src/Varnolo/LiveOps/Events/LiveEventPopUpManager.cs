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

    /// <summary>Makes the running event of this type the current one.</summary>
    public void SelectEvent(LiveEventType type) => CurrentLiveEvent = FindRunningEvent(type);

    /// <summary>Makes the running event that this popup shows the current one.</summary>
    public void SelectEvent(PopupMenu popup)
    {
        var shownKind = Kinds.All.FirstOrDefault(kind => kind.Popups.Contains(popup));
        CurrentLiveEvent = FindRunningEvent(shownKind?.Type ?? LiveEventType.None);
    }

    public IReadOnlyList<PopupMenu> GetOutstandingRewards()
    {
        var popups = new List<PopupMenu>();
        foreach (var kind in Kinds.All)
            if (kind.Reward.IsWaiting()) popups.Add(kind.Reward.Popup);
        if (GachaManager.IsStarTutorialOn) popups.Add(PopupMenu.StarChestTutorialPopup);
        return popups;
    }

    public IReadOnlyList<PopupMenu> GetNews() => Tournaments.HasJustEntered ? Tournaments.FindCurrentPopups() : [];

    /// <summary>Returns the popups of the event to show on the map, and makes that event the current one.</summary>
    public IReadOnlyList<PopupMenu> ChooseEvent()
    {
        const SurfacingTriggerType Trigger = SurfacingTriggerType.MainMenuHome;
        if (LiveOpsService.FindEventToShow(Trigger) is not { } liveEvent) return [];
        CurrentLiveEvent = liveEvent;
        return Kinds.Find(liveEvent.LiveEventType)?.Surface(Trigger) ?? [];
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Returns the running event of this type, or the default value if there is none.</summary>
    private LiveEventEndDate FindRunningEvent(LiveEventType type) => LiveOpsService.FindRunningEvent(type) ?? default;
}
