/*
 * Fills the service registry with what events and offers need: variant tables, scheduling, saved
 * data, rewards, popups, map buttons, ratings and notifications. The tables are shared static
 * instances, while the other services are created here. LiveEventKinds ties each type of event to
 * its table and its rules. LiveEventPopUpManager combines those kinds with ILiveOpsService to
 * choose popups, and AccessPointManager uses ILiveOpsService to show or hide buttons.
 */
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.LiveOps.Events;
using Varnolo.LiveOps.Notifications;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Rating;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps;

internal static class LiveOpsServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<ISchedulingConfigProvider>(SchedulingConfigProvider.Instance);
        services.RegisterService<ISurfaceConditionsConfigProvider>(SurfaceConditionsProvider.Instance);
        services.RegisterService<IStreakFusionConfigProvider>(StreakFusionConfigProvider.Instance);
        services.RegisterService<IStarTournamentConfigProvider>(StarTournamentConfigProvider.Instance);
        services.RegisterService<IStarterPackConfigProvider>(StarterPackConfig.Instance);
        services.RegisterService<IInfiniteLivesConfigProvider>(InfiniteLivesConfigProvider.Instance);
        // Registered under its own class, because LiveEventPopUpManager injects the class itself.
        // A new row in it needs its table registered here too.
        services.RegisterService(new LiveEventKinds());
        services.RegisterService<ICoolDownTimerProvider>(new CoolDownTimerProvider());
        services.RegisterService<ILiveEventDataProvider>(new LiveEventDataProvider());
        services.RegisterService<ISchedulingStrategySelector>(new SchedulingStrategySelector());
        services.RegisterService<ISchedulingService>(new SchedulingService());
        services.RegisterService<ISurfaceConditionsService>(new SurfaceConditionsService());
        services.RegisterService<ILiveEventVariantFilterService>(new LiveEventVariantFilterService());
        services.RegisterService<ILiveOpsService>(new LiveOpsService());

        // Registered under two interfaces below, so that both reach the same object. Separate
        // objects would each hold their own state.
        var streaks = new StreakFusionService();
        services.RegisterService(new EventRewards());
        services.RegisterService<IStreakFusionSaveDataProvider>(new StreakFusionSaveDataProvider());
        services.RegisterService<IStreakFusionService>(streaks);
        services.RegisterService<IStreakStake>(streaks);
        services.RegisterService<IStarTournamentSaveDataProvider>(new StarTournamentSaveDataProvider());
        services.RegisterService<IStarTournamentService>(new StarTournamentService());

        services.RegisterService(new OfferSessions());
        services.RegisterService<IInfiniteLivesManager>(new InfiniteLivesManager());
        services.RegisterService(new StarterPackService());
        services.RegisterService(new NoAdsService());
        services.RegisterService(new InfiniteLivesService());

        services.RegisterService<IRatingConfigProvider>(RatingConfigProvider.Instance);
        services.RegisterService<IRatingSaveDataProvider>(new RatingSaveDataProvider());
        // GetService runs during registration, so StandInAnswers must be in the registry before
        // this method is called.
        services.RegisterService<IRatingService>(new RatingService(new UnknownRatingPlatform(services.GetService<StandInAnswers>())));
        services.RegisterService<ILiveEventPopUpManager>(new LiveEventPopUpManager());
        services.RegisterService<IAccessPointManager>(new AccessPointManager());
        services.RegisterService<INotificationConfigProvider>(NotificationConfig.Instance);
        services.RegisterService(new Reminders());
        // The notifier is passed in directly, not registered. It starts a program of the operating
        // system, such as notify-send on Linux, and its Show returns false if that program isn't
        // available.
        services.RegisterService<INotificationService>(new NotificationService(new DesktopNotifier()));
    }
}
