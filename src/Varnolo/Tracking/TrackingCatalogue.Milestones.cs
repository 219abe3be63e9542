using E = Varnolo.Tracking.Constants.Events;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    /// <summary>How long one of the first sessions must be to be reported.</summary>
    private static readonly (int Minutes, string EventName)[] SessionLengths =
    [
        (19, "first_session_usage_19mins_plus"),
        (10, "second_session_usage_10mins_plus"),
        (10, "third_session_usage_10mins_plus"),
        (10, "fourth_session_usage_10mins_plus"),
    ];

    /// <summary>Marks of a player's progress, told by name alone to the own reports and to those who count the players' origin.</summary>
    extension(ITrackingManager tracking)
    {
        /// <summary>A saga level was won for the first time.</summary>
        public void OnNextLevelUnlocked(int level)
        {
            tracking.LogMajorLevelCompleted(level, tracking.Thresholds.MajorCompletedLevels_Android);
            tracking.LogStarsUnlocked(level, tracking.Thresholds.LevelStarsUnlocked);
        }

        public void LogMajorLevelCompleted(int level, IReadOnlyList<int> majorLevelList)
        {
            if (majorLevelList.Contains(level)) tracking.LogOriginFirst($"level_{level}_completed");
        }

        public void LogStarsUnlocked(int level, int levelStarsUnlocked)
        {
            if (level == levelStarsUnlocked) tracking.LogOriginFirst(E.StarsUnlocked);
        }

        /// <summary>The map is shown. Reported until the player has tried the level that first leads there.</summary>
        public void LogHomeOpenCheckFirstTime()
        {
            if (tracking.Player.GetTimesPlayed(tracking.Thresholds.LevelFirstViewOfMap) == 0) tracking.LogOriginFirst(E.FirstTimeSeeingMap);
        }

        /// <param name="adsViewed">In the player's life, this one included.</param>
        public void LogInterstitialAdShown(int adsViewed)
        {
            if (tracking.Thresholds.MajorNumberOfInterstitialAdsWatched.Contains(adsViewed)) tracking.LogMilestone($"watched_interstitial_{adsViewed}_video");
        }

        /// <param name="adsViewed">In the player's life, this one included.</param>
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
                0 => E.Watched2RewardedVideoDay0,
                1 => E.Watched2RewardedVideoDay1,
                3 => E.Watched2RewardedVideoDay3,
                _ => null,
            };
            if (eventName != null) tracking.LogMilestone(eventName);
        }

        /// <param name="sessionCount">How many sessions there have been, this one included.</param>
        public void LogSessionLength(int sessionCount, double minutes)
        {
            if (sessionCount < 1 || sessionCount > SessionLengths.Length) return;
            var (least, eventName) = SessionLengths[sessionCount - 1];
            if (minutes >= least) tracking.LogMilestone(eventName);
        }

        /// <param name="retentionDays">Days since the player first came.</param>
        public void LogRetention(int retentionDays)
        {
            if (tracking.Thresholds.MajorRetentionDays.Contains(retentionDays)) tracking.LogMilestone($"D{retentionDays}_returned_users");
        }

        /// <summary>A star chest opens; only the player's first is reported.</summary>
        public void LogUnlockedStarChest()
        {
            if (tracking.Player.TrackingData is not { FirstStarChestUnlocked: false } reported) return;
            tracking.LogMilestone(E.StarChestUnlocked);
            reported.SetFirstStarChestUnlocked();
        }

        public void LogBoosterUsed() => tracking.LogMilestone(E.OneBoosterUsed);

        public void LogFirstSessionBoosterUsed() => tracking.LogMilestone(E.FirstSessionBoosterUsed);

        private void LogMilestone(string eventName)
        {
            tracking.LogName(eventName);
            tracking.LogSingularEvent(eventName);
        }

        private void LogOriginFirst(string eventName)
        {
            tracking.LogSingularEvent(eventName);
            tracking.LogName(eventName);
        }
    }
}
