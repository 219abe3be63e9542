using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Online;

/// <summary>
/// The base class of services that connect to the cloud when they start. A service counts as started after the first attempt, successful
/// or not. The gateway tries again whenever the service is needed.
/// </summary>
public abstract partial class BaseOnlineService(string serviceId, string loadingPhase, bool autoInitialize) : BaseService(autoInitialize), IOnlineService
{
    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }
    [Injected] private partial IGatewayService GatewayService { get; }

    public string ServiceId { get; } = serviceId;

    public virtual bool IsOnline { get; set; }

    public abstract Task<bool> TryConnect();

    /// <summary>Waits for everything that the first connection attempt needs.</summary>
    protected virtual Task Prepare() => Task.CompletedTask;

    /// <summary>Connects, and reports how long that took.</summary>
    protected virtual Task Track(string phase, Func<Task> connect) => LoadingPhaseTracker.TrackLoadingPhaseTask(connect, phase, forceRunOnMainThread: true);

    protected sealed override async Task OnInitialize()
    {
        await GatewayService.Initialize();
        await Prepare();
        await Track(loadingPhase, () => GatewayService.RegisterServiceInitializer(ServiceId, this));
    }
}
