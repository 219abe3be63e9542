using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Economy.Offers;

/// <summary>Provides the live events that are running.</summary>
public interface ILiveOpsService : IService
{
    /// <summary>Finds the event with the highest priority that may be shown for this trigger.</summary>
    bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate highestPriorityLiveEvent);

    /// <summary>Finds the running event of a type, whether or not it may be shown now.</summary>
    bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType liveEventType, out LiveEventEndDate liveEventEndDate);
}
