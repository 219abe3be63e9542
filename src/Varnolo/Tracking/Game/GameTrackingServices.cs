/*
 * Registers the tracking services and then reports that loading has started. RegisterGlobal
 * supplies GameTracking and IPlayerFacts, which the MatchTracking from RegisterBoard has injected,
 * so the global step belongs first.
 */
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
        ReportLoadingStarted(services);
    }

    public static void RegisterBoard(IServiceRegistry services) => services.RegisterService(new MatchTracking());

    /// <summary>Reports both versions of this event: "app_loading_started" and "app_loading_started_v2".</summary>
    private static void ReportLoadingStarted(IServiceRegistry services)
    {
        TrackingManager.Instance.LogAppLoadingStart();
        // VarnoloTrackingServiceManager is not registered in this class, so it must be in the
        // registry before RegisterGlobal is called.
        services.GetService<VarnoloTrackingServiceManager>()!.Track(static () => new AppLoadingStarted());
    }
}
