using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.SaveGame;

namespace Varnolo.Economy.Ads;

/// <summary>
/// Decides whether an advert comes between two matches. Whoever starts or ends one says so and waits for the answer,
/// which comes when the game may go on: true when something was shown.
/// </summary>
public sealed class InterstitialControl(TimeProvider? clock = null) : BaseService(autoInitialize: true)
{
    public const string PVE_POST_GAME = "interstitial_pve_post_game";
    public const string PVE_PRE_GAME = "interstitial_pve_pre_game";
    public const string PVP_POST_GAME = "interstitial_pvp_post_game";
    public const string PWF_CONTINUE = "interstitial_pwf_continue";
    public const string STREAK_PRE_GAME = "interstitital_streakmode_pre_game";
    public const string STREAK_POST_GAME = "interstitital_streakmode_post_game";

    private readonly TimeProvider _clock = clock ?? TimeProvider.System;
    private IIAdParametersConfigProvider _parameters = null!;
    private SaveGameManager _saveGameManager = null!;
    private InterstitialAdsBlockerControl _blocker = null!;
    private InterstitialAds _ads = null!;
    private GameEvent _gameEvent = null!;
    private DateTimeOffset _sessionStartedTime;
    private int _alreadyShownCount;

    /// <summary>Whether this player may see one now, as far as the pause since the last one allows.</summary>
    public bool CanSeeAds =>
        _alreadyShownCount < _parameters.Data.MaxNumberPerSession
        && _saveGameManager.NextLevel >= _parameters.Data.MinimumLevel
        && (_clock.GetUtcNow() - _sessionStartedTime).TotalSeconds > _parameters.Data.GracePeriod
        && !_blocker.HasPurchasedOffer;

    public Task<bool> PvEMatchStarting() => TryRun(_parameters.Data.PvePreGameInterstitials, PVE_PRE_GAME);

    public Task<bool> PvEMatchEnded(string placement = PVE_POST_GAME) => TryRun(_parameters.Data.PvePostGameInterstitials, placement);

    public Task<bool> PvPMatchEnded() => TryRun(_parameters.Data.PvpInterstitials, PVP_POST_GAME);

    public Task<bool> PwFMatchEnded(string placement = PWF_CONTINUE) => TryRun(_parameters.Data.PwfInterstitials, placement);

    public Task<bool> StreakModeMatchBegining() => TryRun(_parameters.Data.StreakPreGameInterstitials, STREAK_PRE_GAME);

    public Task<bool> StreakModeMatchEnded() => TryRun(_parameters.Data.StreakPostGameInterstitials, STREAK_POST_GAME);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _parameters);
        dependencyResolver.Inject(out _saveGameManager);
        dependencyResolver.Inject(out _blocker);
        dependencyResolver.Inject(out _ads);
        dependencyResolver.Inject(out _gameEvent);
    }

    protected override Task OnInitialize()
    {
        _sessionStartedTime = _clock.GetUtcNow();
        _gameEvent.OnLevelStarting += _ => PvEMatchStarting().LogFailure("[InterstitialControl] The advert before a level failed");
        return _parameters.Initialize(force: false);
    }

    private async Task<bool> TryRun(bool isSwitchedOn, string placement)
    {
        if (!isSwitchedOn || !CanSeeAds || !_ads.IsAdAvailable) return false;
        _alreadyShownCount++;
        if (await _ads.Show(placement) is AdOutcome.Completed or AdOutcome.Skipped) return true;
        _alreadyShownCount--;
        return false;
    }
}
