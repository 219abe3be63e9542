using Varnolo.Tracking.Events;

namespace Varnolo.Tracking;

/// <summary>Lists the events that contain the player's data: all events that are created from records, and a few others.</summary>
internal static class EventTypes
{
    private static readonly Dictionary<Type, EventType> Types = [];

    private static readonly HashSet<Type> WithDefaults =
    [
        typeof(AppLoadingStarted),
        typeof(UnlockedCollectibleEvent),
        typeof(OfflineTriggerEvent),
        typeof(TutorialEngagedEvent),
    ];

    static EventTypes()
    {
        Add<GameStartEvent, GameStartEventData>(GameStartEvent.SetParameters, static parameters => new(parameters));
        Add<GameInitiateEvent, GameInitiateEventData>(GameInitiateEvent.SetParameters, static parameters => new(parameters));
        Add<GameFinishedEvent, GameFinishedEventData>(GameFinishedEvent.SetParameters, static parameters => new(parameters));
        Add<GameQuitEvent, GameQuitEventData>(GameQuitEvent.SetParameters, static parameters => new(parameters));
        Add<GameFinishExtendedEvent, GameFinishExtendedEventData>(GameFinishExtendedEvent.SetParameters, static parameters => new(parameters));

        Add<CoinsEarnEvent, EconomyTrackingEventData>(CoinsEarnEvent.SetParameters, static parameters => new(parameters));
        Add<CoinsSpendEvent, EconomyTrackingEventData>(CoinsSpendEvent.SetParameters, static parameters => new(parameters));
        Add<GemsEarnEvent, EconomyTrackingEventData>(GemsEarnEvent.SetParameters, static parameters => new(parameters));
        Add<GemsSpendEvent, EconomyTrackingEventData>(GemsSpendEvent.SetParameters, static parameters => new(parameters));

        Add<RatingPopupAppearedEvent, RatingPopupAppearedData>(RatingPopupAppearedEvent.SetParameters, static parameters => new(parameters));
        Add<RatingPopupDismissedEvent, RatingPopupDismissedData>(RatingPopupDismissedEvent.SetParameters, static parameters => new(parameters));
        Add<RatingStarSelectedEvent, RatingStarSelectedData>(RatingStarSelectedEvent.SetParameters, static parameters => new(parameters));
        Add<RatingFeedbackSubmittedEvent, RatingFeedbackSubmittedData>(RatingFeedbackSubmittedEvent.SetParameters, static parameters => new(parameters));
        Add<RatingNativePromptTriggeredEvent, RatingNativePromptTriggeredData>(
            RatingNativePromptTriggeredEvent.SetParameters, static parameters => new(parameters));
        Add<RatingFlowCompletedEvent, RatingFlowCompletedData>(RatingFlowCompletedEvent.SetParameters, static parameters => new(parameters));
    }

    /// <summary>Returns how to create an event from its record. Throws for events that aren't registered above.</summary>
    public static EventType Find<TEvent>() where TEvent : AnalyticEvent =>
        Types.GetValueOrDefault(typeof(TEvent)) ?? throw new ArgumentException($"{typeof(TEvent).Name} must have a static SetParameters method.");

    public static bool CarriesDefaults(AnalyticEvent analyticEvent) =>
        Types.ContainsKey(analyticEvent.GetType()) || WithDefaults.Contains(analyticEvent.GetType());

    private static void Add<TEvent, TData>(Func<TData, ParameterMap> setParameters, Func<ParameterMap, TEvent> construct) where TEvent : AnalyticEvent =>
        Types.Add(typeof(TEvent), new(data => setParameters((TData)data), construct));
}

/// <param name="SetParameters">Converts the event's record to its parameters.</param>
internal sealed record EventType(Func<object, ParameterMap> SetParameters, Func<ParameterMap, AnalyticEvent> Construct);
