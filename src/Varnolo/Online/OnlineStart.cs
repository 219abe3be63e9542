using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Online;

/// <summary>
/// A service that starts by connecting to something online. Its start has ended when the first attempt has, however
/// that went; the gateway tries again whenever somebody needs the service.
/// </summary>
public abstract class OnlineStart(string serviceId, string loadingPhase, bool autoInitialize) : BaseService(autoInitialize), IOnlineService
{
    private ILoadingPhaseTrackingManager _loadingPhaseTracker = null!;
    private IGatewayService _gatewayService = null!;

    public string ServiceId { get; } = serviceId;

    public virtual bool IsOnline { get; set; }

    public abstract Task<bool> TryConnect();

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _loadingPhaseTracker);
        dependencyResolver.Inject(out _gatewayService);
    }

    /// <summary>Waits for what must stand before the first attempt.</summary>
    protected virtual Task Prepare() => Task.CompletedTask;

    protected sealed override async Task OnInitialize()
    {
        await _gatewayService.Initialize();
        await Prepare();
        await _loadingPhaseTracker.TrackLoadingPhaseTask(() => _gatewayService.RegisterServiceInitializer(ServiceId, this), loadingPhase, forceRunOnMainThread: true);
    }
}
