using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Economy.Ads;

/// <summary>Enforces the pauses between adverts. Times are in seconds on the stage's clock.</summary>
public interface IAdPlacementService : IService
{
    float GetInterstitialCooldownValue();

    float GetRewardedCooldownValue();

    /// <summary>How long to wait until this advert may run.</summary>
    TimeSpan GetPause(AdObject advert, float time);

    /// <summary>Starts the pause that follows an advert. Returns false and changes nothing if it's too soon.</summary>
    bool TryBegin(AdObject advert, float time);

    /// <summary>
    /// Allows another rewarded advert immediately, because this one earned nothing. If the player didn't see the advert, the next interstitial isn't
    /// delayed either.
    /// </summary>
    void CancelPause(AdObject advert, bool wasSeen = false);
}

/// <inheritdoc cref="IAdPlacementService"/>
internal sealed partial class AdPlacementService() : BaseService(autoInitialize: true), IAdPlacementService
{
    private const float GroupCooldown = 120;

    /// <summary>
    /// The placements that share a cooldown, so that players can't get everything by watching adverts. Lives are a separate group, because players without
    /// lives mustn't have to wait after taking gems. Infinite lives need no cooldown, since they're never offered twice.
    /// </summary>
    private static readonly string[][] CooldownGroups =
        [
            [AdManager.PlacementIDs.RewardedGems, AdManager.PlacementIDs.RewardedBooster, AdManager.PlacementIDs.RewardedOutOfBoostsOffer],
            [AdManager.PlacementIDs.RewardedLives],
        ];

    [Injected] private partial IIAdParametersConfigProvider Parameters { get; }

    private (AdObject Advert, float Time) _last = (new("", AdType.None), 0), _beforeLast = (new("", AdType.None), 0);

    /// <summary>When the last two adverts of each group in <see cref="CooldownGroups"/> ran.</summary>
    private readonly (float Last, float BeforeLast)[] _groupTimes = [.. CooldownGroups.Select(static _ => (float.NegativeInfinity, float.NegativeInfinity))];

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
            AdType.Rewarded when FindGroup(advert) is { } group => _groupTimes[group].Last + GroupCooldown,
            _ => time,
        };
        return end > time ? TimeSpan.FromSeconds(end - time) : TimeSpan.Zero;
    }

    public bool TryBegin(AdObject advert, float time)
    {
        if (advert.Type == AdType.None || GetPause(advert, time) > TimeSpan.Zero) return false;
        _beforeLast = _last;
        _last = (advert, time);
        if (FindGroup(advert) is { } group) _groupTimes[group] = (time, _groupTimes[group].Last);
        return true;
    }

    public void CancelPause(AdObject advert, bool wasSeen)
    {
        if (_last.Advert != advert) return;
        if (!wasSeen) _last = _beforeLast;
        if (FindGroup(advert) is { } group) _groupTimes[group].Last = _groupTimes[group].BeforeLast;
    }

    private static int? FindGroup(AdObject advert) =>
        Array.FindIndex(CooldownGroups, group => group.Contains(advert.Name)) is >= 0 and var found ? found : null;

    protected override Task OnInitialize() => Parameters.Initialize(force: false);
}
