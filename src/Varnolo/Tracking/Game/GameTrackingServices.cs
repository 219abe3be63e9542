using Varnolo.Core.Services;
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking.Game;

internal static class GameTrackingServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IPlayerFacts>(new PlayerFacts());
        services.RegisterService<ITrackingManager>(TrackingManager.Instance);
        services.RegisterService<IGameActivityTrackerService>(new GameActivityTrackerService());
        services.RegisterService(new ApplicationLoadedTracking());
        services.RegisterService(new GameTracking());
        TrackingManager.Instance.LogAppLoadingStart();
        services.GetService<VarnoloTrackingServiceManager>()!.Track(static () => new AppLoadingStarted());
    }

    public static void RegisterBoard(IServiceRegistry services) => services.RegisterService(new MatchTracking());
}
