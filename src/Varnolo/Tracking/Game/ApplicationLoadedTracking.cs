using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Tracking.Game;

/// <summary>Reports once that the application is ready: when its services are, or, for who has no map yet, when the first game begins.</summary>
public sealed class ApplicationLoadedTracking() : BaseService(autoInitialize: true)
{
    private ITrackingManager _trackingManager = null!;
    private IPlayerFacts _player = null!;
    private IFeaturesConfigProvider _features = null!;
    private bool _isReported;

    public void OnGameModeStart()
    {
        if (_isReported) return;
        _isReported = true;
        _trackingManager.LogAppLoadingFinished();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _player);
        dependencyResolver.Inject(out _features);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(_player.Initialize(), _features.Initialize(force: false));
        if (_player.NextLevel >= _features.GetFeatureNumber("sagaMapUnlock")) OnGameModeStart();
    }
}
