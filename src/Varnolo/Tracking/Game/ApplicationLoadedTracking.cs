using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Tracking.Game;

/// <summary>
/// Reports once that the application is ready: when the menus are ready or, for players without a map, when the first game starts.
/// </summary>
public sealed partial class ApplicationLoadedTracking() : BaseService(autoInitialize: true)
{
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial IPlayerFacts Player { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    private bool _isReported;

    public void OnGameModeStart() => ReportReady();

    /// <summary>Called when the menus are ready.</summary>
    public async Task OnMainScene()
    {
        await Initialize();
        TrackingManager.LogSessionStart();
        if (Player.NextLevel >= Features.GetFeatureNumber("sagaMapUnlock")) ReportReady();
    }

    protected override Task OnInitialize() => Task.WhenAll(TrackingManager.Initialize(), Player.Initialize(), Features.Initialize(force: false));

    private void ReportReady()
    {
        if (_isReported) return;
        _isReported = true;
        TrackingManager.LogAppLoadingFinished();
    }
}
