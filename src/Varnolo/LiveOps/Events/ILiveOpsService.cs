using Varnolo.Core.Services;

namespace Varnolo.LiveOps.Events;

/// <summary>The kinds of offers and events that come and go.</summary>
public enum LiveEventType { None, StarterPack, NoAds, InfiniteLives, StreakMode, PiggyBank, StarTournament, StreakFusion }

/// <summary>One event that runs now; the default is none. Times are UTC.</summary>
/// <param name="EndDateTime">The smallest time for an event without an end.</param>
public readonly record struct LiveEventEndDate(LiveEventType LiveEventType, string? VariantID, DateTime EndDateTime, DateTime StartDateTime)
{
    public bool HasEnd => EndDateTime != default;
}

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
