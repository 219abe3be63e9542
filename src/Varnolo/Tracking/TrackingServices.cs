/*
 * Builds the tracking, consent and crash-reporting objects and puts them in the service registry
 * that the caller passes in. One consent object is created first and shared by the crash reporter
 * and the event log. The attribution and analytics services are then registered and also added to
 * the tracking manager, and analytics is subscribed to each type in the event list.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking;

internal static class TrackingServices
{
    /// <summary>The types of events that the analytics service receives.</summary>
    internal static readonly Type[] ReportedEvents =
    [
        typeof(AppLoadingFinished), typeof(InterstitialAdShownEvent), typeof(OfflineTriggerEvent), typeof(TutorialEngagedEvent), typeof(AppLoadingStarted),
        typeof(PwfCreateRoomClickEvent), typeof(PwfJoinClickEvent), typeof(PwfRoomCloseEvent),
        typeof(GameStartEvent), typeof(GameFinishedEvent), typeof(GameInitiateEvent), typeof(GameQuitEvent), typeof(GameFinishExtendedEvent),
        typeof(RVMiniGameMultiplierClaimedEvent), typeof(RewardEarnedEvent),
        typeof(RatingPopupDismissedEvent), typeof(RatingPopupAppearedEvent), typeof(RatingStarSelectedEvent), typeof(RatingFeedbackSubmittedEvent),
        typeof(RatingNativePromptTriggeredEvent), typeof(RatingFlowCompletedEvent),
        typeof(EnteredATTFlowEvent), typeof(OpenATTPromptViewEvent),
        typeof(GemsEarnEvent), typeof(CoinsEarnEvent), typeof(GemsSpendEvent), typeof(CoinsSpendEvent),
        typeof(OpenedCollectibleViewEvent), typeof(PreviewCollectibleEvent), typeof(UnlockedCollectibleEvent),
    ];

    /// <summary>
    /// Reads the data folder and preferences from the current stage, so the stage must exist before
    /// this is called. Each call creates a new set of objects.
    /// </summary>
    public static void RegisterGlobal(IServiceRegistry services)
    {
        var folder = Stage.Current.DataFolder;
        var consent = new UserConsent(Stage.Current.Prefs);
        services.RegisterService<IUserConsent>(consent);
        services.RegisterService(new ExceptionsStore());
        // Path.Combine throws on a null argument, so a missing folder is passed on as a null path.
        // With the folder "data", crashes go to "crashes" inside it.
        services.RegisterService<ICrashReporter>(new CrashReporter(folder == null ? null : Path.Combine(folder, "crashes"), consent));
        services.RegisterService(new EventLog(folder == null ? null : Path.Combine(folder, "events.jsonl"), consent));

        var manager = new VarnoloTrackingServiceManager();
        var attribution = new SingularTrackingService();
        var analytics = new FirebaseTrackingService();
        services.RegisterService(manager);
        services.RegisterService(attribution);
        services.RegisterService(analytics);
        services.RegisterService(new DebugLoggerTrackingService());
        // The manager gets the same instances that were registered above, so code that resolves
        // either service shares its state with the manager.
        manager.AddTrackingService(attribution);
        manager.AddTrackingService(analytics);
        // Only analytics is subscribed here, so a new event type must be added to ReportedEvents
        // for this loop to include it.
        foreach (var reported in ReportedEvents) analytics.Subscribe(reported);

        services.RegisterService<IFirebaseAnalyticsProvider>(new FirebaseAnalyticsProvider());
        services.RegisterService<IFirebaseAnalyticsLogEvents>(new FirebaseAnalyticsLogEvents());
        services.RegisterService<IDefaultParameterService>(new DefaultParameterService());
        services.RegisterService<ILoadingPhaseTrackingManager>(new LoadingPhaseTrackingManager());
        services.RegisterService<ISingularSDK>(new SingularSDK());
        services.RegisterService(new SingularSdkInitializer());
    }
}
