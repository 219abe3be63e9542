using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results.Stars;

/// <summary>Delays the advert after a level until all stars have landed.</summary>
public static class AdvertDelay
{
    extension(AnimatedRankDisplay display)
    {
        /// <summary>Returns the delay in seconds.</summary>
        public float GetTotalRankAnimationTime(Rank rank)
        {
            var stars = Math.Max(0, (int)rank);
            // The log has a line for each star, with the time until the next one, but without the time for landing.
            for (var star = 0; star < stars; star++) Log.Info($"[Ad Delay] add delay time = {display.StarSpacing}");
            var time = stars * (display.StarSpacing + AnimatedRankDisplay.LandingSeconds);
            Log.Info($"[Ad Delay] delay time = {time}");
            return time;
        }
    }
}
