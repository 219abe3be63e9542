/*
 * Routes the moments before and after matches to InterstitialControl, and keeps no state of its
 * own. Most methods read their mode's setting from Parameters.Data at the time of the call and
 * hand it to ShowIfDue together with a placement constant. The end of a PvP match goes through
 * ShowAfterDuel instead, which receives neither.
 */
namespace Varnolo.Economy.Ads;

/// <summary>Second names for members of the interstitial adverts. Each method shows an advert if one is due, and returns whether it did.</summary>
internal static class AdvertNames
{
    extension(InterstitialAdsBlockerControl blocker)
    {
        public bool HasPurchasedOffer => blocker.AreAdvertsBlocked;
    }

    extension(InterstitialControl adverts)
    {
        public Task<bool> PvEMatchStarting() =>
            adverts.ShowIfDue(adverts.Parameters.Data.PvePreGameInterstitials, InterstitialControl.PVE_PRE_GAME);

        // Another placement changes only the second argument: the setting is still
        // PvePostGameInterstitials.
        public Task<bool> PvEMatchEnded(string placement = InterstitialControl.PVE_POST_GAME) =>
            adverts.ShowIfDue(adverts.Parameters.Data.PvePostGameInterstitials, placement);

        public Task<bool> PvPMatchEnded() => adverts.ShowAfterDuel();

        public Task<bool> PwFMatchEnded(string placement = InterstitialControl.PWF_CONTINUE) =>
            adverts.ShowIfDue(adverts.Parameters.Data.PwfInterstitials, placement);

        public Task<bool> StreakModeMatchBegining() =>
            adverts.ShowIfDue(adverts.Parameters.Data.StreakPreGameInterstitials, InterstitialControl.STREAK_PRE_GAME);

        public Task<bool> StreakModeMatchEnded() =>
            adverts.ShowIfDue(adverts.Parameters.Data.StreakPostGameInterstitials, InterstitialControl.STREAK_POST_GAME);
    }
}
