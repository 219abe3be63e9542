using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Economy.Offers;

/// <summary>Finds running live events.</summary>
public interface ILiveOpsService : IService
{
    /// <summary>Returns the most important event that may be shown for this trigger, or null if there is none.</summary>
    LiveEventEndDate? FindEventToShow(SurfacingTriggerType trigger);

    /// <summary>Returns the running event of a type, even if it was shown too recently to be shown again. Null if there is none.</summary>
    LiveEventEndDate? FindRunningEvent(LiveEventType type);
}
