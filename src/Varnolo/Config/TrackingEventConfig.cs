using Newtonsoft.Json;

namespace Varnolo.Config;

/// <summary>The milestones in a player's progress that are reported. A missing list counts as empty.</summary>
public interface ITrackingEventConfigProvider : IRemoteConfigDataProvider<TrackingEventConfigData>
{
    /// <summary>The levels whose completion is reported, on all systems.</summary>
    IReadOnlyList<int> MajorCompletedLevels_Android => Data.MajorCompletedLevels_Android ?? [];

    /// <summary>Not used.</summary>
    IReadOnlyList<int> MajorCompletedLevels_IOS => Data.MajorCompletedLevels_IOS ?? [];

    /// <summary>The play times that are reported on the first day, in minutes and ascending order.</summary>
    IReadOnlyList<int> D0Playtime => Data.D0Playtime ?? [];

    /// <summary>The level that the player must have completed at the play time with the same index.</summary>
    IReadOnlyList<int> D0LevelCompleted => Data.D0LevelCompleted ?? [];
    IReadOnlyList<int> MajorNumberOfRewardAdsWatched => Data.MajorNumberOfRewardAdsWatched ?? [];
    IReadOnlyList<int> MajorNumberOfInterstitialAdsWatched => Data.MajorNumberOfInterstitialAdsWatched ?? [];
    IReadOnlyList<int> MajorRetentionDays => Data.MajorRetentionDays ?? [];
    IReadOnlyList<int> MajorSessionLengthMinutes => Data.MajorSessionLengthMinutes ?? [];

    /// <summary>The level that unlocks the stars when the player completes it.</summary>
    int LevelStarsUnlocked => Data.LevelStarsUnlocked;

    /// <summary>The first level that is started from the map. Until the player has tried it, opening the map is reported as their first view of it.</summary>
    int LevelFirstViewOfMap => Data.LevelFirstViewOfMap;

    IReadOnlyList<int> TutorialEngagedLevelsCompleted => Data.TutorialEngagedLevelsCompleted ?? [];
}

public sealed class TrackingEventConfigData
{
    [JsonProperty("majorCompletedLevels_Android")] public List<int>? MajorCompletedLevels_Android { get; set; }
    [JsonProperty("majorCompletedLevels_IOS")] public List<int>? MajorCompletedLevels_IOS { get; set; }
    [JsonProperty("d0Playtime")] public List<int>? D0Playtime { get; set; }
    [JsonProperty("d0LevelCompleted")] public List<int>? D0LevelCompleted { get; set; }
    [JsonProperty("majorNumberOfRewardAdsWatched")] public List<int>? MajorNumberOfRewardAdsWatched { get; set; }
    [JsonProperty("majorNumberOfInterstitialAdsWatched")] public List<int>? MajorNumberOfInterstitialAdsWatched { get; set; }
    [JsonProperty("majorRetentionDays")] public List<int>? MajorRetentionDays { get; set; }
    [JsonProperty("majorSessionLengthMinutes")] public List<int>? MajorSessionLengthMinutes { get; set; }
    [JsonProperty("levelStarsUnlocked")] public int LevelStarsUnlocked { get; set; }
    [JsonProperty("levelFirstViewOfMap")] public int LevelFirstViewOfMap { get; set; }
    [JsonProperty("tutorialEngagedLevelsCompleted")] public List<int>? TutorialEngagedLevelsCompleted { get; set; }
}

internal sealed class TrackingEventConfig : RemoteConfig<TrackingEventConfig, TrackingEventConfigData>, ITrackingEventConfigProvider
{
    private TrackingEventConfig() { }

    protected override string DataPath => "Data/TrackingEvents";
    protected override string RemoteConfigPath => "trackingEvents";
}
