using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Economy.Offers;

/// <summary>Finds running live events.</summary>
public interface ILiveOpsService : IService
{
    /// <summary>Finds the event with the highest priority that may be shown for this trigger.</summary>
    bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate highestPriorityLiveEvent);

    /// <summary>Finds the running event of a type, even if its popup was shown too recently to be shown again.</summary>
    bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType liveEventType, out LiveEventEndDate runningEvent);
}
