using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Economy.Ads;

/// <summary>
/// The only way to show a rewarded advert: <c>if (await ads.Show(AdManager.PlacementIDs.RewardedGems) == AdOutcome.Completed) …</c>
/// Each caller gets the outcome of its own advert.
/// </summary>
public sealed partial class AdManager() : AdHub(AdType.Rewarded, "RV")
{
    public static class PlacementIDs
    {
        public const string RewardedAdChestClaims = "Store_ad_chest";
        public const string RewardedEndGameRevival = "Endgame_revival_without_boosts";
        public const string RewardedMultiplyGems = "Rewarded_Multiply_Gems_After_Winning";
        public const string RewardedBooster = "Rewarded_Boosters";
        public const string RewardedGems = "Insufficient Funds";
        public const string RewardedOutOfBoostsOffer = "Out_of_boosts_offer";
        public const string RewardedEndGameRevivalBoosters = "Endgame_revival_with_boosters";
        public const string RewardedLives = "Rewarded_Lives";
        public const string RewardedInfiniteLives = "Rewarded_Infinite_Lives";
        public const string RewardedCreateRoom = "rewarded_pwf_create_match";
    }

    [Injected] private partial IAdPlacementService Placements { get; }

    /// <summary>
    /// Raised when a rewarded advert has been watched to the end, for code that doesn't show the advert itself. Handlers only apply to one advert, so all are
    /// removed then.
    /// </summary>
    public event Action? OnRewardAdCompleted;

    /// <summary>Whether <see cref="Show"/> would show an advert at this placement now.</summary>
    public bool CanShow(string placement) => IsAdAvailable && GetPause(placement) == TimeSpan.Zero;

    /// <summary>How long the player has to wait for the next advert at this placement.</summary>
    public TimeSpan GetPause(string placement) => Placements.GetPause(new(placement, AdType.Rewarded), Now);

    public async Task<AdOutcome> Show(string placement, int? multiplier = null)
    {
        var advert = new AdObject(placement, AdType.Rewarded);
        if (!IsAdAvailable) return AdOutcome.NoneAvailable;
        if (!Placements.TryBegin(advert, Now)) return AdOutcome.NoneAvailable;
        var outcome = await Run(placement, multiplier);
        Placements.End(advert, outcome);
        if (outcome != AdOutcome.Completed) return outcome;
        var handlers = OnRewardAdCompleted;
        OnRewardAdCompleted = null;
        handlers.Raise(nameof(AdManager));
        return outcome;
    }

    protected override void CountShown()
    {
        Counts.RewardedAdShownCount++;
        TrackingManager.LogRewardedAdShown(Counts.RewardedAdShownCount);
    }
}
