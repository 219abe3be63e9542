using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Economy.Offers;

/// <summary>Which events run.</summary>
public interface ILiveOpsService : IService
{
    /// <summary>The event that may show itself at this moment.</summary>
    bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate highestPriorityLiveEvent);

    /// <summary>The event of one kind that runs, whether or not it may show itself now.</summary>
    bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType liveEventType, out LiveEventEndDate liveEventEndDate);
}
