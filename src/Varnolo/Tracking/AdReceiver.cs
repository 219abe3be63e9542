/*
 * Remember stores an advert's details for the callbacks to report; they stay until its next call,
 * and the type and location are null before the first.
 */
namespace Varnolo.Tracking;

/// <summary>Reports how the most recent advert ended. Must be called by the code that shows adverts.</summary>
public sealed class AdReceiver(ITrackingManager tracking)
{
    public string? AdType { get; private set; }
    public string? AdLocation { get; private set; }
    public bool HasMultiplier { get; private set; }
    public int MultiplierAmount { get; private set; }

    public void OnAdCompleted() => tracking.LogAdCompleted(AdType, AdLocation, HasMultiplier, MultiplierAmount);

    public void OnAdAvailable() { }

    public void OnAdSkipped() => tracking.LogAdClosed(AdType, AdLocation, HasMultiplier, MultiplierAmount);

    /// <summary>
    /// Failed adverts are logged as closed, just like skipped ones.
    /// </summary>
    public void OnAdFailed() => OnAdSkipped();

    internal void Remember(string adType, string adLocation, int? multiplierAmount)
    {
        AdType = adType;
        AdLocation = adLocation;
        // An amount of 0 still counts as a multiplier; only null gives false.
        HasMultiplier = multiplierAmount != null;
        MultiplierAmount = multiplierAmount ?? 0;
    }
}
