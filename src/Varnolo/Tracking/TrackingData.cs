using Newtonsoft.Json;

namespace Varnolo.Tracking;

/// <summary>Records which one-time events have been reported. Saved in the player's profile.</summary>
public sealed class TrackingData
{
    [JsonProperty("firstStarChestUnlocked")] private bool _firstStarChestUnlocked;
    [JsonProperty("usedBoosterFirstSession")] private bool _usedBoosterFirstSession;
    [JsonProperty("boosterUsed")] private int _boosterUsed;

    [JsonIgnore] public bool FirstStarChestUnlocked => _firstStarChestUnlocked;

    /// <summary>Only records that the player's first star chest has been reported. The caller must report it.</summary>
    public void SetFirstStarChestUnlocked() => _firstStarChestUnlocked = true;

    /// <summary>Reports the player's first boost ever. Called for every boost that they use.</summary>
    public void ReportFirstBoost(ITrackingManager tracking)
    {
        var isFirst = _boosterUsed == 0;
        _boosterUsed++;
        if (isFirst) tracking.LogBoosterUsed();
    }

    /// <summary>Reports the player's first boost on the day they joined. Called for every boost that they use on that day.</summary>
    public void ReportFirstBoostOfFirstDay(ITrackingManager tracking)
    {
        if (_usedBoosterFirstSession) return;
        tracking.LogFirstSessionBoosterUsed();
        _usedBoosterFirstSession = true;
    }
}
