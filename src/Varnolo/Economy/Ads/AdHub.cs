using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;

namespace Varnolo.Economy.Ads;

/// <summary>The base class for rewarded and interstitial adverts. It preloads an advert, shows it and reports the outcome.</summary>
/// <param name="name">The type's name in reports.</param>
public abstract partial class AdHub(AdType type, string name) : BaseService(autoInitialize: true)
{
    /// <summary>
    /// How long to wait before loading adverts, so that the game can start first. If a level starts sooner, loading starts with it, so that an
    /// advert is ready when the level ends.
    /// </summary>
    private static readonly TimeSpan StartDelay = TimeSpan.FromSeconds(5);

    private readonly ListenerList<AdListener> _adListeners = new(nameof(AdHub));
    private readonly TaskCompletionSource _levelStarted = new(TaskCreationOptions.RunContinuationsAsynchronously);

    [Injected] private partial IAdNetwork Network { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] protected partial ITrackingManager TrackingManager { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    private AdService? _service;

    protected InterstitialAdsData Counts => SaveGameManager.InterstitialAdsData;

    /// <summary>The current time in seconds, for measuring the pauses between adverts. It also advances while the window is minimised.</summary>
    protected static float Now => (float)Stage.Current.Clock.RealTime;

    public virtual bool IsAdAvailable => _service?.IsAdAvailable == true;

    public void AddAdListener(AdListener listener) => _adListeners.AddOnce(listener);

    public void RemoveAdListener(AdListener listener) => _adListeners.Remove(listener);

    /// <summary>Increments the number of adverts that the player has seen, and reports it.</summary>
    protected abstract void CountShown();

    /// <summary>Shows an advert. Completes with its outcome when the player is back in the game.</summary>
    protected async Task<AdOutcome> Run(string placement, int? multiplier)
    {
        if (_service is not { IsAdAvailable: true } service) return AdOutcome.NoneAvailable;
        TrackingManager.LogAdStarted(name, placement, multiplier);
        var outcome = await service.ShowAd(placement);
        // A rewarded advert only counts if it was watched to the end.
        var counts = type == AdType.Rewarded ? outcome == AdOutcome.Completed : outcome.WasSeen();
        if (counts) CountShown();
        switch (outcome)
        {
            case AdOutcome.Completed:
                TrackingManager.AdReceiver.OnAdCompleted();
                _adListeners.Notify(static listener => listener.OnAdCompleted());
                break;
            case AdOutcome.Skipped:
                TrackingManager.AdReceiver.OnAdSkipped();
                _adListeners.Notify(static listener => listener.OnAdSkipped());
                break;
            default:
                TrackingManager.AdReceiver.OnAdFailed();
                _adListeners.Notify(static listener => listener.OnAdFailed());
                break;
        }
        return outcome;
    }

    protected override Task OnInitialize()
    {
        GameEvent.OnLevelStarting += _ => _levelStarted.TrySetResult();
        BeginWhenReady().LogFailure($"[{GetType().Name}] Could not start loading adverts");
        return Task.CompletedTask;
    }

    /// <summary>Starts loading adverts without waiting for the game to settle.</summary>
    internal void BeginNow()
    {
        if (_service != null) return;
        _service = new AdService(Network, type, onLoaded: () => _adListeners.Notify(static listener => listener.OnAdAvailable()));
        _service.PreloadAd();
    }

    /// <summary>Starts loading adverts once the network is connected and the game has settled.</summary>
    private async Task BeginWhenReady()
    {
        for (var attempt = 1; !await GatewayService.ServiceIsAvailable(MaxSdkInitializer.Id); attempt++)
            await Task.Delay(TimeSpan.FromSeconds(AdService.GetRetryDelay(attempt)), GameClock.Instance);
        await Task.WhenAny(Task.Delay(StartDelay, GameClock.Instance), _levelStarted.Task);
        BeginNow();
    }
}
