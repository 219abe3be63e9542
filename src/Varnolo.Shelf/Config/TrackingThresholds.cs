namespace Varnolo.Config;

/// <summary>The lists of <see cref="TrackingEventConfigData"/> that the game reads in another form or doesn't use. A missing list counts as empty.</summary>
internal static class TrackingThresholds
{
    extension(ITrackingEventConfigProvider thresholds)
    {
        public IReadOnlyList<int> MajorCompletedLevels_Android => thresholds.Data.MajorCompletedLevels_Android ?? [];
        public IReadOnlyList<int> MajorCompletedLevels_IOS => thresholds.Data.MajorCompletedLevels_IOS ?? [];
        public IReadOnlyList<int> D0Playtime => thresholds.Data.D0Playtime ?? [];
        public IReadOnlyList<int> D0LevelCompleted => thresholds.Data.D0LevelCompleted ?? [];
    }
}
