using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Tracking.Game;

/// <summary>Reports once that the application is ready: when its services are, or, for who has no map yet, when the first game begins.</summary>
public sealed partial class ApplicationLoadedTracking() : BaseService(autoInitialize: true)
{
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial IPlayerFacts Player { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    private bool _isReported;

    public void OnGameModeStart()
    {
        if (_isReported) return;
        _isReported = true;
        TrackingManager.LogAppLoadingFinished();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Player.Initialize(), Features.Initialize(force: false));
        if (Player.NextLevel >= Features.GetFeatureNumber("sagaMapUnlock")) OnGameModeStart();
    }
}
