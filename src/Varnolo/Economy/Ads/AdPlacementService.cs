using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Economy.Ads;

/// <summary>
/// Enforces two kinds of pause: an interstitial has to wait after any other advert, and a rewarded advert after the last one of its group. Times are in seconds
/// on the stage's clock.
/// </summary>
public interface IAdPlacementService : IService
{
    /// <summary>The pause between two interstitials.</summary>
    float GetInterstitialCooldownValue();

    /// <summary>The pause between a rewarded advert and the next interstitial.</summary>
    float GetRewardedCooldownValue();

    /// <summary>How long to wait until this advert may run.</summary>
    TimeSpan GetPause(AdObject advert, float time);

    /// <summary>Starts the pause that follows an advert. Returns false and changes nothing if it's too soon.</summary>
    bool TryBegin(AdObject advert, float time);

    /// <summary>
    /// Cancels pauses that the advert doesn't justify. If the player got no reward, they can watch another rewarded advert immediately. If they saw nothing,
    /// the next interstitial doesn't have to wait either.
    /// </summary>
    void End(AdObject advert, AdOutcome outcome);
}

/// <inheritdoc cref="IAdPlacementService"/>
internal sealed partial class AdPlacementService() : BaseService(autoInitialize: true), IAdPlacementService
{
    /// <summary>A time before all others. Pauses that began or ended then are over.</summary>
    private const float LongAgo = float.NegativeInfinity;

    /// <summary>
    /// The placements that share a cooldown, so that players can't get everything by watching adverts. Lives are a separate group, because players without
    /// lives mustn't have to wait after taking gems. Infinite lives need no cooldown, since they're never offered twice.
    /// </summary>
    private readonly CooldownGroup[] _groups =
    [
        new(AdManager.PlacementIDs.RewardedGems, AdManager.PlacementIDs.RewardedBooster, AdManager.PlacementIDs.RewardedOutOfBoostsOffer),
        new(AdManager.PlacementIDs.RewardedLives),
    ];

    [Injected] private partial IIAdParametersConfigProvider Parameters { get; }

    /// <summary>The last advert of any type, and the one before it, which becomes the last one again if the player didn't see this one.</summary>
    private (AdObject Advert, float Time) _last = (new("", AdType.None), 0), _beforeLast = (new("", AdType.None), 0);

    public float GetInterstitialCooldownValue() => Parameters.Data.InterstitialCooldown;

    public float GetRewardedCooldownValue() => Parameters.Data.RewardCooldown;

    public TimeSpan GetPause(AdObject advert, float time)
    {
        var end = advert.Type switch
        {
            AdType.Interstitial => GetInterstitialPauseEnd(),
            AdType.Rewarded => FindGroup(advert)?.PauseEnd ?? LongAgo,
            _ => LongAgo,
        };
        return end > time ? TimeSpan.FromSeconds(end - time) : TimeSpan.Zero;
    }

    public bool TryBegin(AdObject advert, float time)
    {
        if (advert.Type == AdType.None || GetPause(advert, time) > TimeSpan.Zero) return false;
        _beforeLast = _last;
        _last = (advert, time);
        FindGroup(advert)?.Begin(time);
        return true;
    }

    public void End(AdObject advert, AdOutcome outcome)
    {
        if (_last.Advert != advert) return;
        var wasCompleted = outcome == AdOutcome.Completed;
        if (!wasCompleted) FindGroup(advert)?.ForgetLast();
        if (!outcome.WasSeen()) _last = _beforeLast;
    }

    protected override Task OnInitialize() => Parameters.Initialize(force: false);

    /// <summary>When the next interstitial may run. The pause after a rewarded advert differs from that after an interstitial.</summary>
    private float GetInterstitialPauseEnd() => _last.Advert.Type switch
    {
        AdType.None => LongAgo,
        AdType.Interstitial => _last.Time + GetInterstitialCooldownValue(),
        _ => _last.Time + GetRewardedCooldownValue(),
    };

    private CooldownGroup? FindGroup(AdObject advert) => Array.Find(_groups, group => group.Contains(advert.Name));

    /// <summary>Placements that share a cooldown.</summary>
    private sealed class CooldownGroup(params string[] placements)
    {
        /// <summary>The pause between two rewarded adverts, in seconds.</summary>
        private const float Cooldown = 120;

        private float _last = LongAgo, _beforeLast = LongAgo;

        public float PauseEnd => _last + Cooldown;

        public bool Contains(string placement) => placements.Contains(placement);

        public void Begin(float time)
        {
            _beforeLast = _last;
            _last = time;
        }

        public void ForgetLast() => _last = _beforeLast;
    }
}
