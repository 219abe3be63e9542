using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>
/// Selects the event to show. It must match the trigger, be running now and be available to the player. If there are several, the most important type is shown.
/// </summary>
internal sealed partial class LiveOpsService(TimeProvider? clock = null) : BaseService(autoInitialize: true), ILiveOpsService
{
    /// <summary>How long an event with a goal must still run for players to be invited to it.</summary>
    private static readonly TimeSpan MinTimeForGoal = TimeSpan.FromHours(12);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ISurfaceConditionsService SurfaceConditions { get; }
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial ILiveEventVariantFilterService Variants { get; }
    [Injected] private partial LiveEventKinds Kinds { get; }

    public LiveEventEndDate? FindEventToShow(SurfacingTriggerType trigger)
    {
        var types = SurfaceConditions.FindTypesToShow(trigger);
        types.RemoveAll(IsUnderWay);
        var running = Scheduling.GetScheduledLiveEvents(types);
        running.RemoveAll(EndsTooSoonForGoal);
        var candidates = Variants.FindBestVariants(running);
        candidates.RemoveAll(liveEvent => Scheduling.IsOnCoolDown(liveEvent.VariantID!));
        return SurfaceConditions.FindMostImportant(candidates);
    }

    public LiveEventEndDate? FindRunningEvent(LiveEventType type)
    {
        var best = Variants.FindBestVariants(Scheduling.GetScheduledLiveEvents([type]));
        return best.Count == 0 ? null : best[0];
    }

    protected override Task OnInitialize() => Task.WhenAll(SurfaceConditions.Initialize(), Scheduling.Initialize(), Variants.Initialize());

    /// <summary>Whether the player is already taking part in an event of this type.</summary>
    private bool IsUnderWay(LiveEventType type) => Kinds.Find(type)?.IsUnderWay() == true;

    /// <summary>Whether the event has a goal that players who join now could hardly reach in time.</summary>
    private bool EndsTooSoonForGoal(LiveEventEndDate liveEvent) =>
        Kinds.Find(liveEvent.LiveEventType) is { HasGoal: true }
        && liveEvent.HasEnd
        && liveEvent.EndDateTime - _clock.GetUtcNow().UtcDateTime < MinTimeForGoal;
}
