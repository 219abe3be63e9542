using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Economy.Ads;

/// <summary>The adverts between matches. Ask <see cref="InterstitialControl"/> for one, which knows when they are due.</summary>
public sealed class InterstitialAds() : AdHub(AdType.Interstitial, "interstitial")
{
    private IAdPlacementService _placements = null!;

    public async Task<AdOutcome> Show(string placement)
    {
        var advert = new AdObject(placement, AdType.Interstitial);
        if (!IsAdAvailable || !_placements.TryBegin(advert, (float)Stage.Current.Clock.Time)) return AdOutcome.NoneAvailable;
        var outcome = await Run(placement, multiplier: null);
        if (outcome is AdOutcome.Failed or AdOutcome.NoneAvailable) _placements.TakeBack(advert);
        return outcome;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _placements);
    }

    protected override void CountShown() => TrackingManager.LogInterstitialAdShown(++Counts.InterstitialAdShownCount);
}
