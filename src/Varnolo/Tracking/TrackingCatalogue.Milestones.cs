using Event = Varnolo.Tracking.Constants.Events;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    /// <summary>How long each of the player's first sessions must last to be reported.</summary>
    private static readonly (int Minutes, string EventName)[] SessionLengths =
    [
        (19, "first_session_usage_19mins_plus"),
        (10, "second_session_usage_10mins_plus"),
        (10, "third_session_usage_10mins_plus"),
        (10, "fourth_session_usage_10mins_plus"),
    ];

    /// <summary>Milestones in the player's progress. Only their names are reported, to both the analytics service and the attribution service.</summary>
    extension(ITrackingManager tracking)
    {
        /// <summary>Called when a saga level has been won for the first time.</summary>
        public void OnNextLevelUnlocked(int level)
        {
            tracking.LogMajorLevelCompleted(level, tracking.Thresholds.MajorCompletedLevels);
            tracking.LogStarsUnlocked(level, tracking.Thresholds.LevelStarsUnlocked);
        }

        public void LogMajorLevelCompleted(int level, IReadOnlyList<int> majorLevelList)
        {
            if (majorLevelList.Contains(level)) tracking.LogMilestoneAttributionFirst($"level_{level}_completed");
        }

        public void LogStarsUnlocked(int level, int levelStarsUnlocked)
        {
            if (level == levelStarsUnlocked) tracking.LogMilestoneAttributionFirst(Event.StarsUnlocked);
        }

        /// <summary>Called whenever the map is shown. Reports it as the first time until the player has started a level from the map.</summary>
        public void LogHomeOpenCheckFirstTime()
        {
            var firstLevelOnMap = tracking.Thresholds.LevelFirstViewOfMap;
            var isNewToMap = tracking.Player.GetTimesPlayed(firstLevelOnMap) == 0;
            if (isNewToMap) tracking.LogMilestoneAttributionFirst(Event.FirstTimeSeeingMap);
        }

        /// <param name="adsViewed">How many interstitial adverts the player has ever seen, including this one.</param>
        public void LogInterstitialAdShown(int adsViewed)
        {
            if (tracking.Thresholds.MajorNumberOfInterstitialAdsWatched.Contains(adsViewed)) tracking.LogMilestone($"watched_interstitial_{adsViewed}_video");
        }

        /// <param name="adsViewed">How many rewarded adverts the player has ever seen, including this one.</param>
        public void LogRewardedAdShown(int adsViewed)
        {
            tracking.LogAdWatchedToDay(adsViewed);
            if (tracking.Thresholds.MajorNumberOfRewardAdsWatched.Contains(adsViewed)) tracking.LogMajorAdWatched(adsViewed);
        }

        public void LogMajorAdWatched(int adsViewed) => tracking.LogMilestone($"watched_RVs_{adsViewed}_plus");

        public void LogAdWatchedToDay(int adsViewed)
        {
            if (adsViewed != 2) return;
            var eventName = tracking.Player.DaysSinceFirstJoining switch
            {
                0 => Event.Watched2RewardedVideoDay0,
                1 => Event.Watched2RewardedVideoDay1,
                3 => Event.Watched2RewardedVideoDay3,
                _ => null,
            };
            if (eventName != null) tracking.LogMilestone(eventName);
        }

        /// <param name="sessionCount">The number of sessions so far, including this one.</param>
        public void LogSessionLength(int sessionCount, double minutes)
        {
            if (sessionCount < 1 || sessionCount > SessionLengths.Length) return;
            var (minMinutes, eventName) = SessionLengths[sessionCount - 1];
            if (minutes >= minMinutes) tracking.LogMilestone(eventName);
        }

        /// <param name="retentionDays">The number of days since the player first joined.</param>
        public void LogRetention(int retentionDays)
        {
            if (tracking.Thresholds.MajorRetentionDays.Contains(retentionDays)) tracking.LogMilestone($"D{retentionDays}_returned_users");
        }

        /// <summary>Called when a star chest is opened. Only the player's first one is reported.</summary>
        public void LogUnlockedStarChest()
        {
            if (tracking.Player.TrackingData is not { FirstStarChestUnlocked: false } trackingData) return;
            tracking.LogMilestone(Event.StarChestUnlocked);
            trackingData.SetFirstStarChestUnlocked();
        }

        public void LogBoosterUsed() => tracking.LogMilestone(Event.OneBoosterUsed);

        public void LogFirstSessionBoosterUsed() => tracking.LogMilestone(Event.FirstSessionBoosterUsed);

        private void LogMilestone(string eventName)
        {
            tracking.LogName(eventName);
            tracking.LogSingularEvent(eventName);
        }

        /// <summary>
        /// Like <see cref="LogMilestone"/>, but for the milestones that reports have always listed in the opposite order: attribution service, then analytics.
        /// </summary>
        private void LogMilestoneAttributionFirst(string eventName)
        {
            tracking.LogSingularEvent(eventName);
            tracking.LogName(eventName);
        }
    }
}
