using Varnolo.Core.Utilities;
using Varnolo.Economy.Ads;

namespace Varnolo.Debug.Cheats;

internal static class AdsBlockerQueries
{
    extension(InterstitialAdsBlockerControl blocker)
    {
        /// <summary>Returns how long adverts remain blocked, or an empty text if they aren't.</summary>
        public string GetNoAdsOfferTimeRemaining()
        {
            if (!blocker.AreAdvertsBlocked || blocker.End is not { } end) return "";
            return end == InterstitialAdsBlockerControl.Never ? "Forever" : (end - blocker.Now).ShowBiggestTime();
        }
    }
}
