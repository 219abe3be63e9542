using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Economy.Ads;

/// <summary>The interstitial adverts. Show them through <see cref="InterstitialControl"/>, which knows when they are due.</summary>
internal sealed partial class InterstitialAds() : AdHub(AdType.Interstitial, "interstitial")
{
    [Injected] private partial IAdPlacementService Placements { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    /// <summary>Whether <see cref="Show"/> enforces the pause between adverts. Otherwise, <see cref="InterstitialControl"/> does.</summary>
    public bool EnforcesPause => Features.GetFeatureState("postRewardAdFlow");

    public async Task<AdOutcome> Show(string placement)
    {
        var advert = new AdObject(placement, AdType.Interstitial);
        var enforcesPause = EnforcesPause;
        if (!IsAdAvailable) return AdOutcome.NoneAvailable;
        if (enforcesPause && !Placements.TryBegin(advert, Now)) return AdOutcome.NoneAvailable;
        var outcome = await Run(placement, multiplier: null);
        if (enforcesPause) Placements.End(advert, outcome);
        return outcome;
    }

    protected override void CountShown()
    {
        Counts.InterstitialAdShownCount++;
        TrackingManager.LogInterstitialAdShown(Counts.InterstitialAdShownCount);
    }
}
