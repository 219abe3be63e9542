using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;

namespace Varnolo.Economy.Ads;

/// <summary>
/// Shows interstitial adverts when they are due: automatically before each level, and after a match when the corresponding method is called.
/// </summary>
public sealed partial class InterstitialControl(TimeProvider? clock = null) : BaseService(autoInitialize: true), AdListener
{
    public const string PVE_POST_GAME = "interstitial_pve_post_game";
    public const string PVE_PRE_GAME = "interstitial_pve_pre_game";
    public const string PVP_POST_GAME = "interstitial_pvp_post_game";
    public const string PWF_CONTINUE = "interstitial_pwf_continue";
    public const string STREAK_PRE_GAME = "interstitital_streakmode_pre_game";
    public const string STREAK_POST_GAME = "interstitital_streakmode_post_game";

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] internal partial IIAdParametersConfigProvider Parameters { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial InterstitialAdsBlockerControl Blocker { get; }
    [Injected] private partial InterstitialAds InterstitialAds { get; }
    [Injected] private partial AdManager RewardedAds { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IStreakStake Streaks { get; }

    private DateTimeOffset _sessionStartedTime, _lastAdvertTime;
    private int _alreadyShownCount;

    /// <summary>Whether the last level was played for a streak. The streak may have ended with that level.</summary>
    private bool _wasForStreak;

    /// <summary>Whether this player may see an advert now.</summary>
    public bool CanSeeAds =>
        _alreadyShownCount < Parameters.Data.MaxNumberPerSession
        && PlayerState.NextLevel >= Parameters.Data.MinimumLevel
        && (_clock.GetUtcNow() - _sessionStartedTime).TotalSeconds > Parameters.Data.GracePeriod
        && (InterstitialAds.EnforcesPause || IsPauseOver)
        && !Blocker.AreAdvertsBlocked;

    /// <summary>Whether the last advert was long enough ago.</summary>
    private bool IsPauseOver => (_clock.GetUtcNow() - _lastAdvertTime).TotalSeconds >= Parameters.Data.InterstitialCooldown;

    /// <summary>Shows an advert after a level on the map if one is due, and returns whether it did.</summary>
    public Task<bool> ShowAfterLevel() => _wasForStreak
        ? ShowIfDue(Parameters.Data.StreakPostGameInterstitials, STREAK_POST_GAME)
        : ShowIfDue(Parameters.Data.PvePostGameInterstitials, PVE_POST_GAME);

    /// <summary>Shows an advert after a duel if one is due, and returns whether it did.</summary>
    public Task<bool> ShowAfterDuel() => ShowIfDue(Parameters.Data.PvpInterstitials, PVP_POST_GAME);

    /// <summary>Shows an advert after a match with a friend if one is due, and returns whether it did.</summary>
    public Task<bool> ShowAfterFriendMatch() => ShowIfDue(Parameters.Data.PwfInterstitials, PWF_CONTINUE);

    // Rewarded adverts delay the next interstitial, too.
    void AdListener.OnAdCompleted() => _lastAdvertTime = _clock.GetUtcNow();

    void AdListener.OnAdSkipped() => _lastAdvertTime = _clock.GetUtcNow();

    void AdListener.OnAdAvailable() { }

    void AdListener.OnAdFailed() { }

    protected override Task OnInitialize()
    {
        _sessionStartedTime = _clock.GetUtcNow();
        RewardedAds.AddAdListener(this);
        GameEvent.OnLevelStarting += opponent => ShowBeforeLevel(opponent.Level).LogFailure("[InterstitialControl] Could not show the advert before a level");
        return Parameters.Initialize(force: false);
    }

    private Task<bool> ShowBeforeLevel(int level)
    {
        _wasForStreak = Streaks.IsAtStakeOn(level);
        return _wasForStreak
            ? ShowIfDue(Parameters.Data.StreakPreGameInterstitials, STREAK_PRE_GAME)
            : ShowIfDue(Parameters.Data.PvePreGameInterstitials, PVE_PRE_GAME);
    }

    /// <param name="isEnabled">Whether the config table allows adverts at this placement.</param>
    internal async Task<bool> ShowIfDue(bool isEnabled, string placement)
    {
        if (!isEnabled || !CanSeeAds || !InterstitialAds.IsAdAvailable) return false;
        // Count the advert before it ends, because another one may become due in the meantime. If it isn't shown, it doesn't count.
        _alreadyShownCount++;
        var previousAdvertTime = _lastAdvertTime;
        _lastAdvertTime = _clock.GetUtcNow();
        var outcome = await InterstitialAds.Show(placement);
        if (outcome.WasSeen()) return true;
        _alreadyShownCount--;
        _lastAdvertTime = previousAdvertTime;
        return false;
    }
}
