using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.LiveOps.Events;
using Varnolo.LiveOps.Notifications;
using Varnolo.LiveOps.Rating;
using Varnolo.Match.Session;

namespace Varnolo.LiveOps;

internal static class LiveOpsServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<ILiveOpsService>(new LiveOpsService());
        services.RegisterService<IRatingConfigProvider>(RatingConfigProvider.Instance);
        services.RegisterService<IRatingSaveDataProvider>(new RatingSaveDataProvider());
        services.RegisterService<IRatingService>(new RatingService(new UnknownRatingPlatform(services.GetService<StandInAnswers>())));
        services.RegisterService<ILiveEventPopUpManager>(new LiveEventPopUpManager());
        services.RegisterService<IAccessPointManager>(new AccessPointManager());
        services.RegisterService<INotificationConfigProvider>(NotificationConfig.Instance);
        services.RegisterService<INotificationService>(new NotificationService(new DesktopNotifier()));
    }
}
