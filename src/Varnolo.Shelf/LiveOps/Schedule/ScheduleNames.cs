/*
 * Gives the services that select, filter and time live events a second set of names. Most members
 * only forward, but some change the form of the answer: a nullable result becomes either a bool
 * with an out value, through IsFound, or the default value. The filters build new lists and leave
 * their input alone. No state is kept here, so each answer depends on the service at the time of
 * the call.
 */
using Varnolo.Economy.Offers;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps.Schedule;

/// <summary>Second names for members that select live events.</summary>
internal static class ScheduleNames
{
    extension(ILiveOpsService liveOps)
    {
        public bool GetLiveEventForTrigger(SurfacingTriggerType trigger, out LiveEventEndDate liveEvent) =>
            IsFound(liveOps.FindEventToShow(trigger), out liveEvent);

        public bool GetVariantForLiveEventTypeNoCoolDown(LiveEventType type, out LiveEventEndDate liveEvent) =>
            IsFound(liveOps.FindRunningEvent(type), out liveEvent);
    }

    extension(ISurfaceConditionsService conditions)
    {
        public List<LiveEventType> CheckForLiveEventAtTrigger(SurfacingTriggerType trigger) => conditions.FindTypesToShow(trigger);

        // A default event stands for no result here, so callers have to recognise it themselves.
        public LiveEventEndDate CompareFeaturePriorities(IReadOnlyList<LiveEventEndDate> events) => conditions.FindMostImportant(events) ?? default;

        // The two arguments swap places on the way to HasTrigger.
        public bool IsValidTriggerForLiveEvent(SurfacingTriggerType trigger, LiveEventType type) => conditions.HasTrigger(type, trigger);
    }

    extension(ILiveEventVariantFilterService variants)
    {
        // Matching events keep their order, and an empty list gives an empty list.
        public List<LiveEventEndDate> FilterAccordingToLevelRange(IReadOnlyList<LiveEventEndDate> liveEvents) =>
            [.. liveEvents.Where(variants.IsForPlayersLevel)];

        public List<LiveEventEndDate> FilterAccordingToFulFillLimit(IReadOnlyList<LiveEventEndDate> liveEvents) =>
            [.. liveEvents.Where(variants.CanJoinOrBuy)];

        /// <summary>Finds the best of several events of the same type. Returns false if there are none or the type is unknown.</summary>
        public bool GetHighestPriorityForVariantType(LiveEventType type, IReadOnlyList<LiveEventEndDate> liveEvents, out LiveEventEndDate best)
        {
            // The lookup needs an event, so this makes one with only the type set. A null priority
            // means that the type is unknown.
            var isKnown = variants.GetPriority(new LiveEventEndDate { LiveEventType = type }) != null;
            // The smallest value wins: of events with priorities 3, 1 and 2, the one with 1 is
            // taken. The sort is stable, so the earlier event wins a tie. The types of the listed
            // events aren't compared with the requested type.
            best = isKnown ? liveEvents.OrderBy(variants.GetPriority).FirstOrDefault() : default;
            // The count is checked too, because an empty list leaves the default event in best
            // even when the type is known.
            return isKnown && liveEvents.Count > 0;
        }
    }

    extension(ISchedulingService schedule)
    {
        public List<LiveEventEndDate> GetScheduledLiveEventsForType(LiveEventType type) => schedule.GetScheduledLiveEvents([type]);

        /// <summary>Returns the variant's event, or the default value if it isn't running.</summary>
        public LiveEventEndDate GetLiveEventEndDateForVariant(string variantID) =>
            schedule.GetScheduledLiveEvents(Enum.GetValues<LiveEventType>()).Find(liveEvent => liveEvent.VariantID == variantID);

        // Asks the schedule about each ID separately. Order and duplicates are kept.
        public List<string> GetLiveEventsNotOnCoolDown(IReadOnlyCollection<string> variantIDs) =>
            [.. variantIDs.Where(variantID => !schedule.IsOnCoolDown(variantID))];
    }

    extension(ISchedulingStrategySelector selector)
    {
        /// <summary>Returns the entry's event, or the default value if it isn't running.</summary>
        public LiveEventEndDate GetScheduledLiveEventData(LiveEventsSchedulingData entry) => selector.FindEvent(entry) ?? default;

        public bool IsLiveEventsNotOnCoolDown(LiveEventsSchedulingData entry) => !selector.IsOnCoolDown(entry);
    }

    extension(ICoolDownTimerProvider displays)
    {
        public bool HasLiveEventLastDisplayedDateTime(string variantID, out DateTime lastDisplayed) =>
            IsFound(displays.FindLastDisplay(variantID), out lastDisplayed);

        public bool HasLiveEventLastDisplayedDateTime(LiveEventType type, out DateTime lastDisplayed) =>
            IsFound(displays.FindLastDisplay(type), out lastDisplayed);
    }

    extension(ILiveEventDataProvider displays)
    {
        public bool HasLiveEventEverDisplayed(string? variantID, out DateTime firstDisplayTime) =>
            IsFound(displays.FindFirstDisplay(variantID), out firstDisplayTime);
    }

    /// <summary>
    /// The struct constraint makes the parameter a real nullable value, so a found value that
    /// happens to equal the default still returns true.
    /// </summary>
    private static bool IsFound<T>(T? found, out T value) where T : struct
    {
        value = found ?? default;
        return found != null;
    }
}
