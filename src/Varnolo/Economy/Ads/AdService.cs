using Varnolo.Core.Timing;

namespace Varnolo.Economy.Ads;

/// <summary>Keeps one advert of a type ready. After failures it retries at growing intervals.</summary>
/// <param name="onLoaded">Called whenever an advert is ready.</param>
internal sealed class AdService(IAdNetwork network, AdType type, Action onLoaded)
{
    private bool _isLoading;

    public bool IsAdAvailable => network.IsReady(type);

    /// <summary>Returns how many seconds to wait after this many consecutive failures: 2, 4, 8 and so on, up to 64.</summary>
    public static int GetRetryDelay(int attempt) => 1 << Math.Min(6, attempt);

    public void PreloadAd() => Load().LogFailure($"[AdService] Stopped loading {type} adverts");

    public async Task<AdOutcome> ShowAd(string placement)
    {
        if (!IsAdAvailable) return AdOutcome.NoneAvailable;
        try
        {
            return await network.Show(type, placement);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[AdService] Could not show the advert for {placement}");
            return AdOutcome.Failed;
        }
        finally
        {
            PreloadAd();
        }
    }

    private async Task Load()
    {
        if (_isLoading || IsAdAvailable) return;
        _isLoading = true;
        try
        {
            for (var attempt = 1; !await network.Load(type); attempt++) await Task.Delay(TimeSpan.FromSeconds(GetRetryDelay(attempt)), GameClock.Instance);
        }
        finally
        {
            _isLoading = false;
        }
        onLoaded();
    }
}
