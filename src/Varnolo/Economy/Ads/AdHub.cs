using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;

namespace Varnolo.Economy.Ads;

/// <summary>What rewarded adverts and those between matches have in common: they are kept ready, shown, reported and told.</summary>
/// <param name="name">The kind in reports.</param>
public abstract partial class AdHub(AdType type, string name) : BaseService(autoInitialize: true)
{
    /// <summary>The game's start comes first. Whoever plays at once finds an advert at the end of his first level all the same.</summary>
    private static readonly TimeSpan HeadStart = TimeSpan.FromSeconds(5);

    private readonly ListenerList<AdListener> _adListeners = new(nameof(AdHub));
    private readonly TaskCompletionSource _levelStarted = new(TaskCreationOptions.RunContinuationsAsynchronously);

    [Injected] private partial IAdNetwork Network { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] protected partial ITrackingManager TrackingManager { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    private AdService? _service;

    protected InterstitialAdsData Counts => SaveGameManager.InterstitialAdsData;

    /// <summary>For the pauses between adverts. They also go on while a minimised window has no frames.</summary>
    protected static float Now => (float)Stage.Current.Clock.RealTime;

    public virtual bool IsAdAvailable => _service?.IsAdAvailable == true;

    public void AddAdListener(AdListener listener) => _adListeners.AddOnce(listener);

    public void RemoveAdListener(AdListener listener) => _adListeners.Remove(listener);

    /// <summary>Adds one to the adverts that the player has seen, and reports how many they are.</summary>
    protected abstract void CountShown();

    /// <summary>Ends when the game is back, with exactly one outcome.</summary>
    protected async Task<AdOutcome> Run(string placement, int? multiplier)
    {
        if (_service is not { IsAdAvailable: true } service) return AdOutcome.NoneAvailable;
        TrackingManager.LogAdStarted(name, placement, multiplier);
        var outcome = await service.ShowAd(placement);
        switch (outcome)
        {
            case AdOutcome.Completed:
                CountShown();
                TrackingManager.AdReceiver.OnAdCompleted();
                _adListeners.Tell(0, static (listener, _) => listener.OnAdCompleted());
                break;
            case AdOutcome.Skipped:
                TrackingManager.AdReceiver.OnAdSkipped();
                _adListeners.Tell(0, static (listener, _) => listener.OnAdSkipped());
                break;
            default:
                TrackingManager.AdReceiver.OnAdFailed();
                _adListeners.Tell(0, static (listener, _) => listener.OnAdFailed());
                break;
        }
        return outcome;
    }

    protected override Task OnInitialize()
    {
        GameEvent.OnLevelStarting += _ => _levelStarted.TrySetResult();
        Begin().LogFailure($"[{GetType().Name}] There will be no adverts");
        return Task.CompletedTask;
    }

    /// <summary>Begins to fetch adverts without waiting until the game has settled.</summary>
    internal void BeginNow()
    {
        if (_service != null) return;
        _service = new(Network, type, () => _adListeners.Tell(0, static (listener, _) => listener.OnAdAvailable()));
        _service.PreloadAd();
    }

    private async Task Begin()
    {
        for (var attempt = 1; !await GatewayService.ServiceIsAvailable(MaxSdkInitializer.Id); attempt++)
            await Task.Delay(TimeSpan.FromSeconds(AdService.GetRetryDelay(attempt)), GameClock.Instance);
        await Task.WhenAny(Task.Delay(HeadStart, GameClock.Instance), _levelStarted.Task);
        BeginNow();
    }
}
