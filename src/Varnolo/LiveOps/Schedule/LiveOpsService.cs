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
    /// <summary>How long an event with a goal must still run for players to be invited to it.</summary>
    private static readonly TimeSpan MinTimeForGoal = TimeSpan.FromHours(12);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ISurfaceConditionsService SurfaceConditions { get; }
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial ILiveEventVariantFilterService VariantFilter { get; }
    [Injected] private partial LiveEventKinds Kinds { get; }

    public bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate highestPriorityLiveEvent)
    {
        var types = SurfaceConditions.CheckForLiveEventAtTrigger(trigger);
        types.RemoveAll(IsUnderWay);
        var running = Scheduling.GetScheduledLiveEvents(types);
        running.RemoveAll(EndsTooSoonForGoal);
        var candidates = FindBestVariants(running);
        string[] variantIds = [.. candidates.Select(static liveEvent => liveEvent.VariantID!)];
        var offCoolDown = Scheduling.GetLiveEventsNotOnCoolDown(variantIds);
        candidates.RemoveAll(liveEvent => !offCoolDown.Contains(liveEvent.VariantID!));
        highestPriorityLiveEvent = SurfaceConditions.CompareFeaturePriorities(candidates);
        return highestPriorityLiveEvent.LiveEventType != LiveEventType.None;
    }

    public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType liveEventType, out LiveEventEndDate runningEvent)
    {
        var scheduled = Scheduling.GetScheduledLiveEventsForType(liveEventType);
        runningEvent = FindBestVariants(scheduled).FirstOrDefault();
        return runningEvent.LiveEventType != LiveEventType.None;
    }

    protected override Task OnInitialize() => Task.WhenAll(SurfaceConditions.Initialize(), Scheduling.Initialize(), VariantFilter.Initialize());

    /// <summary>Whether the player is already taking part in an event of this type.</summary>
    private bool IsUnderWay(LiveEventType type) => Kinds.Find(type)?.IsUnderWay() == true;

    /// <summary>Whether the event has a goal that players who join now could hardly reach in time.</summary>
    private bool EndsTooSoonForGoal(LiveEventEndDate liveEvent) =>
        Kinds.Find(liveEvent.LiveEventType) is { HasGoal: true }
        && liveEvent.HasEnd
        && liveEvent.EndDateTime - _clock.GetUtcNow().UtcDateTime < MinTimeForGoal;

    /// <summary>Returns the variant of each type that has the highest priority among those available to the player.</summary>
    private List<LiveEventEndDate> FindBestVariants(List<LiveEventEndDate> running)
    {
        var forPlayersLevel = VariantFilter.FilterAccordingToLevelRange(running);
        var available = VariantFilter.FilterAccordingToFulFillLimit(forPlayersLevel);
        var best = new List<LiveEventEndDate>();
        foreach (var variants in available.GroupBy(static liveEvent => liveEvent.LiveEventType))
            if (VariantFilter.GetHighestPriorityForVariantType(variants.Key, [.. variants], out var winner)) best.Add(winner);
        return best;
    }
}
