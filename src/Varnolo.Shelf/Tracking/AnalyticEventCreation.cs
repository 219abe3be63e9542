using Varnolo.Tracking.Events;

namespace Varnolo.Tracking;

/// <summary>Creates events from their records, together with the player's data.</summary>
internal static class AnalyticEventCreation
{
    private static readonly Dictionary<Type, Func<object, AnalyticEvent>> Constructors = new()
    {
        [typeof(GameInitiateEvent)] = static data => new GameInitiateEvent((GameInitiateEventData)data),
        [typeof(GameStartEvent)] = static data => new GameStartEvent((GameStartEventData)data),
        [typeof(GameFinishedEvent)] = static data => new GameFinishedEvent((GameFinishedEventData)data),
        [typeof(GameFinishExtendedEvent)] = static data => new GameFinishExtendedEvent((GameFinishExtendedEventData)data),
        [typeof(GameQuitEvent)] = static data => new GameQuitEvent((GameQuitEventData)data),

        [typeof(CoinsEarnEvent)] = static data => new CoinsEarnEvent((EconomyTrackingEventData)data),
        [typeof(CoinsSpendEvent)] = static data => new CoinsSpendEvent((EconomyTrackingEventData)data),
        [typeof(GemsEarnEvent)] = static data => new GemsEarnEvent((EconomyTrackingEventData)data),
        [typeof(GemsSpendEvent)] = static data => new GemsSpendEvent((EconomyTrackingEventData)data),

        [typeof(RatingPopupAppearedEvent)] = static data => new RatingPopupAppearedEvent((RatingPopupAppearedData)data),
        [typeof(RatingPopupDismissedEvent)] = static data => new RatingPopupDismissedEvent((RatingPopupDismissedData)data),
        [typeof(RatingStarSelectedEvent)] = static data => new RatingStarSelectedEvent((RatingStarSelectedData)data),
        [typeof(RatingFeedbackSubmittedEvent)] = static data => new RatingFeedbackSubmittedEvent((RatingFeedbackSubmittedData)data),
        [typeof(RatingNativePromptTriggeredEvent)] = static data => new RatingNativePromptTriggeredEvent((RatingNativePromptTriggeredData)data),
        [typeof(RatingFlowCompletedEvent)] = static data => new RatingFlowCompletedEvent((RatingFlowCompletedData)data),
    };

    extension(AnalyticEventFactory)
    {
        /// <summary>
        /// Creates an event from its record and adds the player's data, which replaces parameters of the same name. Unlike
        /// <see cref="BaseTrackingServiceManager.Track"/>, throws if the player's data isn't loaded yet.
        /// </summary>
        public static TEvent CreateEvent<TEvent, TData>(TData data) where TEvent : AnalyticEvent where TData : class
        {
            var playerData = AnalyticEventFactory.GetDefaults();
            ArgumentNullException.ThrowIfNull(data);
            // To support another event, add it to the table above. The message's SetParameters method isn't needed.
            if (!Constructors.TryGetValue(typeof(TEvent), out var construct))
                throw new ArgumentException($"{typeof(TEvent).Name} must have a static SetParameters method.");
            var analyticEvent = construct(data);
            foreach (var (key, value) in playerData) analyticEvent.Parameters[key] = value;
            return (TEvent)analyticEvent;
        }
    }
}
