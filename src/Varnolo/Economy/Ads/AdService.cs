using Varnolo.Core.Timing;

namespace Varnolo.Economy.Ads;

/// <summary>
/// Keeps one advert of a type ready. After failures it retries at growing intervals. It doesn't wait forever for the network to load an advert or to end one
/// without a reward, because a missing answer would otherwise stop all adverts, or the game, until the next launch.
/// </summary>
/// <param name="onLoaded">Called whenever an advert is ready.</param>
internal sealed class AdService(IAdNetwork network, AdType type, Action onLoaded, TimeProvider? clock = null)
{
    private static readonly TimeSpan Timeout = TimeSpan.FromMinutes(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    /// <summary>Whether an advert is being loaded or shown.</summary>
    private bool _isBusy;

    /// <summary>Whether an advert is ready. If the last one has expired, starts to load another.</summary>
    public bool IsAdAvailable
    {
        get
        {
            var isReady = IsReady();
            if (!isReady) PreloadAd();
            return isReady;
        }
    }

    /// <summary>Returns how many seconds to wait after this many consecutive failures: 2, 4, 8 and so on, up to 64.</summary>
    public static int GetRetryDelay(int attempt) => 1 << Math.Min(6, attempt);

    public void PreloadAd()
    {
        if (!_isBusy) Load().LogFailure($"[AdService] Stopped loading {type} adverts");
    }

    public async Task<AdOutcome> ShowAd(string placement)
    {
        if (!IsAdAvailable) return AdOutcome.NoneAvailable;
        _isBusy = true;
        try
        {
            var advert = network.Show(type, placement);
            // Players who leave a rewarded advert open for a while still want their reward.
            return await (type == AdType.Rewarded ? advert : advert.WaitAsync(Timeout, _clock));
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[AdService] Could not show the advert for {placement}");
            return AdOutcome.Failed;
        }
        finally
        {
            _isBusy = false;
            PreloadAd();
        }
    }

    /// <summary>Whether the network has an advert. If it throws, it has none, so that the buttons that ask for one still work.</summary>
    private bool IsReady()
    {
        try
        {
            return network.IsReady(type);
        }
        catch (Exception)
        {
            // TryLoad logs the reason. This is called in every frame.
            return false;
        }
    }

    private async Task Load()
    {
        if (IsReady()) return;
        _isBusy = true;
        try
        {
            for (var attempt = 1; !await TryLoad(); attempt++) await Task.Delay(TimeSpan.FromSeconds(GetRetryDelay(attempt)), _clock);
        }
        finally
        {
            _isBusy = false;
        }
        onLoaded();
    }

    private async Task<bool> TryLoad()
    {
        try
        {
            // The last attempt may have succeeded after its timeout.
            return network.IsReady(type) || (await network.Load(type).WaitAsync(Timeout, _clock) && network.IsReady(type));
        }
        catch (Exception exception)
        {
            Log.Warning($"[AdService] Could not load a {type} advert: {exception.Message}");
            return false;
        }
    }
}
