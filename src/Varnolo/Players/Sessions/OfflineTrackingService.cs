using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;

namespace Varnolo.Players.Sessions;

/// <summary>Reports when the game goes offline or comes back, and where the player was.</summary>
public sealed class OfflineTrackingService() : BaseService(autoInitialize: true), IDisposable
{
    private VarnoloTrackingServiceManager _tracking = null!;
    private TimeService _timeService = null!;
    private UIService _uiService = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _tracking);
        dependencyResolver.Inject(out _timeService);
        dependencyResolver.Inject(out _uiService);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_tracking.Initialize(), _timeService.Initialize());
        _timeService.OnConnectivityToggle += OnConnectivityToggle;
    }

    public void Dispose() => _timeService.OnConnectivityToggle -= OnConnectivityToggle;

    private void OnConnectivityToggle(bool isConnected) => _tracking.Track(() => new OfflineTriggerEvent(!isConnected, _uiService.CurrentMenu.ToString()));
}
