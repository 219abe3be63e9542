using Varnolo.Core.Services;

namespace Varnolo.Tracking;

internal static class TrackingServices
{
    public static void RegisterGlobal(IServiceRegistry services) =>
        services.RegisterService<ILoadingPhaseTrackingManager>(new LoadingPhaseTrackingManager());
}
