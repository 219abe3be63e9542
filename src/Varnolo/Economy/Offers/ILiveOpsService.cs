using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Economy.Offers;

/// <summary>Which events run.</summary>
public interface ILiveOpsService : IService
{
    /// <summary>The event that greets the player on the map.</summary>
    bool GetLiveEventForMap(out LiveEventEndDate liveEvent);

    /// <summary>The event of one kind that runs, whether or not it may show itself now.</summary>
    bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate liveEvent);

    /// <summary>Whether the player has seen this event before.</summary>
    bool HasLiveEventEverDisplayed(string variantID);
}
