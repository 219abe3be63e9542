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

    /// <summary>Counts a boost that the player has used, and reports it if it's their first one.</summary>
    public void IncrementBoosterUsed(ITrackingManager tracking)
    {
        var isFirst = _boosterUsed == 0;
        _boosterUsed++;
        if (isFirst) tracking.LogBoosterUsed();
    }

    /// <summary>Reports that the player has used a boost on their first day, unless that has been reported before. Only called on that day.</summary>
    public void SetUsedBoosterFirstSession(ITrackingManager tracking)
    {
        if (_usedBoosterFirstSession) return;
        tracking.LogFirstSessionBoosterUsed();
        _usedBoosterFirstSession = true;
    }
}
