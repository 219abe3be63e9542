/*
 * Keeps the details of one advert, which Remember replaces whenever another starts, and passes
 * them to the TrackingManager when a callback tells how it ended.
 */
namespace Varnolo.Tracking.Game;

/// <summary>Remembers the advert that was started last and reports how it ends.</summary>
public sealed class AdReceiver
{
    public string? AdType { get; private set; }
    public string? AdLocation { get; private set; }
    public bool HasMultiplier { get; private set; }
    public int MultiplierAmount { get; private set; }

    /// <summary>
    /// A multiplier of 3 is stored as true and 3, and null as false and 0.
    /// </summary>
    internal void Remember(string adType, string adLocation, int? multiplierAmount) =>
        (AdType, AdLocation, HasMultiplier, MultiplierAmount) = (adType, adLocation, multiplierAmount != null, multiplierAmount ?? 0);

    public void OnAdCompleted() => TrackingManager.Instance.LogAdCompleted(AdType, AdLocation, HasMultiplier, MultiplierAmount);

    public void OnAdAvailable() { }

    public void OnAdSkipped() => TrackingManager.Instance.LogAdClosed(AdType, AdLocation, HasMultiplier, MultiplierAmount);

    /// <summary>
    /// Failed adverts are reported as closed, just like skipped ones.
    /// </summary>
    public void OnAdFailed() => OnAdSkipped();
}
