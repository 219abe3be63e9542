/*
 * Decides by an event's class whether the player's data goes with it, using a fixed set of types.
 */
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking;

/// <summary>Lists the events to which the player's data is added, such as their balances.</summary>
internal static class EventTypes
{
    private static readonly HashSet<Type> WithPlayerData =
    [
        typeof(AppLoadingStarted),
        typeof(OfflineTriggerEvent),
        typeof(TutorialEngagedEvent),
        typeof(UnlockedCollectibleEvent),

        typeof(GameInitiateEvent),
        typeof(GameStartEvent),
        typeof(GameFinishedEvent),
        typeof(GameFinishExtendedEvent),
        typeof(GameQuitEvent),

        typeof(CoinsEarnEvent),
        typeof(CoinsSpendEvent),
        typeof(GemsEarnEvent),
        typeof(GemsSpendEvent),

        typeof(RatingPopupAppearedEvent),
        typeof(RatingPopupDismissedEvent),
        typeof(RatingStarSelectedEvent),
        typeof(RatingFeedbackSubmittedEvent),
        typeof(RatingNativePromptTriggeredEvent),
        typeof(RatingFlowCompletedEvent),
    ];

    /// <summary>
    /// Compares the exact runtime type, so a base class in the set wouldn't cover its subclasses.
    /// That is why the four currency events are listed one by one instead of CurrencyEvent.
    /// AppLoadingFinished isn't listed and gives false.
    /// </summary>
    public static bool ContainsPlayerData(AnalyticEvent analyticEvent) => WithPlayerData.Contains(analyticEvent.GetType());
}
