using Varnolo.Core.Services;
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking.Game;

internal static class GameTrackingServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IPlayerFacts>(new PlayerFacts());
        services.RegisterService<ITrackingManager>(TrackingManager.Instance);
        TrackingManager.Instance.LogAppLoadingStart();
        services.GetService<VarnoloTrackingServiceManager>()!.Track(static () => new AppLoadingStarted());
    }
}
