using Newtonsoft.Json;

namespace Varnolo.Config;

/// <summary>The milestones in a player's progress that are reported. A missing list counts as empty.</summary>
public interface ITrackingEventConfigProvider : IRemoteConfigDataProvider<TrackingEventConfigData>
{
    /// <summary>The levels whose completion is reported.</summary>
    IReadOnlyList<int> MajorCompletedLevels => Data.MajorCompletedLevels_Android ?? [];

    /// <summary>
    /// The play times that are reported on the first day, in ascending order. If there is a level, it's also reported that the player has completed it by then.
    /// </summary>
    IReadOnlyList<(int Minutes, int? Level)> FirstDayMilestones
    {
        get
        {
            var levels = Data.D0LevelCompleted ?? [];
            return [.. (Data.D0Playtime ?? []).Select((minutes, i) => (minutes, i < levels.Count ? levels[i] : null as int?))];
        }
    }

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
    /// <summary>In spite of its name, this list is for all systems.</summary>
    [JsonProperty("majorCompletedLevels_Android")] public List<int>? MajorCompletedLevels_Android { get; set; }

    /// <summary>Not used.</summary>
    [JsonProperty("majorCompletedLevels_IOS")] public List<int>? MajorCompletedLevels_IOS { get; set; }

    /// <summary>In minutes.</summary>
    [JsonProperty("d0Playtime")] public List<int>? D0Playtime { get; set; }

    /// <summary>The level for the play time at the same position. The list can be shorter.</summary>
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
