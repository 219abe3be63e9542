using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Chooses among all that runs: by place and kind, schedule, player and priority, in this order.</summary>
internal sealed partial class LiveOpsService(TimeProvider? clock = null) : BaseService(autoInitialize: true), ILiveOpsService
{
    /// <summary>Nobody is invited to what he can hardly reach any more.</summary>
    private static readonly TimeSpan LeastTimeForAGoal = TimeSpan.FromHours(12);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ISurfaceConditionsService SurfaceConditions { get; }
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial ILiveEventVariantFilterService VariantFilter { get; }
    [Injected] private partial IStreakFusionSaveDataProvider Streaks { get; }

    public bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate highestPriorityLiveEvent)
    {
        var kinds = SurfaceConditions.CheckForLiveEventAtTrigger(trigger);
        // Who is in the middle of a streak needs no invitation to it, and it must not keep others away.
        if (Streaks.HasActiveStreak(out _) || Streaks.HasOutstandingReward(out _)) kinds.Remove(LiveEventType.StreakFusion);
        var best = kinds.Count == 0 ? [] : FindBest([.. Scheduling.GetScheduledLiveEvents(kinds).Where(HasTime)]);
        var rested = best.Count == 0 ? [] : Scheduling.GetLiveEventsNotOnCoolDown([.. best.Select(static liveEvent => liveEvent.VariantID!)]);
        highestPriorityLiveEvent = SurfaceConditions.CompareFeaturePriorities(best.FindAll(liveEvent => rested.Contains(liveEvent.VariantID!)));
        return highestPriorityLiveEvent.LiveEventType != LiveEventType.None;
    }

    public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType liveEventType, out LiveEventEndDate liveEventEndDate)
    {
        liveEventEndDate = FindBest(Scheduling.GetScheduledLiveEventsForType(liveEventType)).FirstOrDefault();
        return liveEventEndDate.LiveEventType != LiveEventType.None;
    }

    protected override Task OnInitialize() => Task.WhenAll(SurfaceConditions.Initialize(), Scheduling.Initialize(), VariantFilter.Initialize());

    /// <summary>The player's best variant of each kind.</summary>
    private List<LiveEventEndDate> FindBest(List<LiveEventEndDate> running)
    {
        var best = new List<LiveEventEndDate>();
        foreach (var kind in VariantFilter.FilterAccordingToFulFillLimit(VariantFilter.FilterAccordingToLevelRange(running))
                .GroupBy(static liveEvent => liveEvent.LiveEventType))
            if (VariantFilter.GetHighestPriorityForVariantType(kind.Key, [.. kind], out var winner)) best.Add(winner);
        return best;
    }

    private bool HasTime(LiveEventEndDate liveEvent) =>
        liveEvent.LiveEventType is not (LiveEventType.StreakFusion or LiveEventType.StarTournament)
        || !liveEvent.HasEnd
        || liveEvent.EndDateTime - _clock.GetUtcNow().UtcDateTime >= LeastTimeForAGoal;
}
