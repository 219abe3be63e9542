using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Economy.Ads;

/// <summary>Keeps adverts apart in time. Times are seconds on the stage's clock.</summary>
public interface IAdPlacementService : IService
{
    float GetInterstitialCooldownValue();

    float GetRewardedCooldownValue();

    /// <summary>How long it is until an advert may run there.</summary>
    TimeSpan GetPause(AdObject advert, float time);

    /// <summary>Begins the pause that follows an advert; false, and nothing changes, when it is too soon.</summary>
    bool TryBegin(AdObject advert, float time);

    /// <summary>Nothing was paid, so the next one that pays need not wait. What nobody has seen keeps no other away at all.</summary>
    void TakeBack(AdObject advert, bool wasSeen = false);
}

/// <inheritdoc cref="IAdPlacementService"/>
internal sealed partial class AdPlacementService() : BaseService(autoInitialize: true), IAdPlacementService
{
    private const float PayingCooldown = 120;

    /// <summary>
    /// What a player may watch as often as he likes would otherwise pay for everything. Lives have a pause of their own: whoever
    /// has none left must not wait because he has taken gems. Endless ones need none, as nobody is offered them twice.
    /// </summary>
    private static readonly string[][] PayingPlacements =
        [
            [AdManager.PlacementIDs.RewardedGems, AdManager.PlacementIDs.RewardedBooster, AdManager.PlacementIDs.RewardedOutOfBoostsOffer],
            [AdManager.PlacementIDs.RewardedLives],
        ];

    [Injected] private partial IIAdParametersConfigProvider Parameters { get; }

    private (AdObject Advert, float Time) _last = (new("", AdType.None), 0), _beforeLast = (new("", AdType.None), 0);

    /// <summary>When the last two adverts of each group of <see cref="PayingPlacements"/> ran.</summary>
    private readonly (float Last, float BeforeLast)[] _paid = [.. PayingPlacements.Select(static _ => (float.NegativeInfinity, float.NegativeInfinity))];

    public float GetInterstitialCooldownValue() => Parameters.Data.InterstitialCooldown;

    public float GetRewardedCooldownValue() => Parameters.Data.RewardCooldown;

    public TimeSpan GetPause(AdObject advert, float time)
    {
        var end = advert.Type switch
        {
            AdType.Interstitial => _last.Advert.Type switch
            {
                AdType.None => time,
                AdType.Interstitial => _last.Time + GetInterstitialCooldownValue(),
                _ => _last.Time + GetRewardedCooldownValue(),
            },
            AdType.Rewarded when FindGroup(advert) is { } group => _paid[group].Last + PayingCooldown,
            _ => time,
        };
        return end > time ? TimeSpan.FromSeconds(end - time) : TimeSpan.Zero;
    }

    public bool TryBegin(AdObject advert, float time)
    {
        if (advert.Type == AdType.None || GetPause(advert, time) > TimeSpan.Zero) return false;
        _beforeLast = _last;
        _last = (advert, time);
        if (FindGroup(advert) is { } group) _paid[group] = (time, _paid[group].Last);
        return true;
    }

    public void TakeBack(AdObject advert, bool wasSeen)
    {
        if (_last.Advert != advert) return;
        if (!wasSeen) _last = _beforeLast;
        if (FindGroup(advert) is { } group) _paid[group].Last = _paid[group].BeforeLast;
    }

    private static int? FindGroup(AdObject advert) =>
        Array.FindIndex(PayingPlacements, group => group.Contains(advert.Name)) is >= 0 and var found ? found : null;

    protected override Task OnInitialize() => Parameters.Initialize(force: false);
}
