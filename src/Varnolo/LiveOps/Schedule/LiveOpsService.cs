using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>
/// Selects the event to show. It must match the trigger, be running now and be available to the player. If there are several, the one with the
/// highest priority is shown.
/// </summary>
internal sealed partial class LiveOpsService(TimeProvider? clock = null) : BaseService(autoInitialize: true), ILiveOpsService
{
    private static readonly TimeSpan MinTimeForGoal = TimeSpan.FromHours(12);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ISurfaceConditionsService SurfaceConditions { get; }
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial ILiveEventVariantFilterService VariantFilter { get; }
    [Injected] private partial LiveEventKinds Kinds { get; }

    public bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate highestPriorityLiveEvent)
    {
        var types = SurfaceConditions.CheckForLiveEventAtTrigger(trigger).FindAll(type => Kinds.Find(type)?.IsUnderWay() != true);
        var best = types.Count == 0 ? [] : FindBest([.. Scheduling.GetScheduledLiveEvents(types).Where(HasTimeForGoal)]);
        var offCoolDown = best.Count == 0 ? [] : Scheduling.GetLiveEventsNotOnCoolDown([.. best.Select(static liveEvent => liveEvent.VariantID!)]);
        highestPriorityLiveEvent = SurfaceConditions.CompareFeaturePriorities(best.FindAll(liveEvent => offCoolDown.Contains(liveEvent.VariantID!)));
        return highestPriorityLiveEvent.LiveEventType != LiveEventType.None;
    }

    public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType liveEventType, out LiveEventEndDate liveEventEndDate)
    {
        liveEventEndDate = FindBest(Scheduling.GetScheduledLiveEventsForType(liveEventType)).FirstOrDefault();
        return liveEventEndDate.LiveEventType != LiveEventType.None;
    }

    protected override Task OnInitialize() => Task.WhenAll(SurfaceConditions.Initialize(), Scheduling.Initialize(), VariantFilter.Initialize());

    /// <summary>Returns the variant of each type that has the highest priority among those available to the player.</summary>
    private List<LiveEventEndDate> FindBest(List<LiveEventEndDate> running)
    {
        var best = new List<LiveEventEndDate>();
        foreach (var variants in VariantFilter.FilterAccordingToFulFillLimit(VariantFilter.FilterAccordingToLevelRange(running))
                .GroupBy(static liveEvent => liveEvent.LiveEventType))
            if (VariantFilter.GetHighestPriorityForVariantType(variants.Key, [.. variants], out var winner)) best.Add(winner);
        return best;
    }

    private bool HasTimeForGoal(LiveEventEndDate liveEvent) =>
        Kinds.Find(liveEvent.LiveEventType) is not { HasGoal: true }
        || !liveEvent.HasEnd
        || liveEvent.EndDateTime - _clock.GetUtcNow().UtcDateTime >= MinTimeForGoal;
}
