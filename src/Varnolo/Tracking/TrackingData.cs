using Newtonsoft.Json;

namespace Varnolo.Tracking;

/// <summary>Records which one-time events have been reported. Saved in the player's profile.</summary>
public sealed class TrackingData
{
    [JsonProperty("firstStarChestUnlocked")] private bool _firstStarChestUnlocked;
    [JsonProperty("usedBoosterFirstSession")] private bool _usedBoosterFirstSession;
    [JsonProperty("boosterUsed")] private int _boosterUsed;

    [JsonIgnore] public bool FirstStarChestUnlocked => _firstStarChestUnlocked;

    /// <summary>Records that the player's first star chest has been reported. Unlike the methods for boosts, this one doesn't report it itself.</summary>
    public void SetFirstStarChestUnlocked() => _firstStarChestUnlocked = true;

    /// <summary>Called for every boost that the player uses. Reports the first one.</summary>
    public void IncrementBoosterUsed(ITrackingManager tracking)
    {
        var isFirst = _boosterUsed == 0;
        _boosterUsed++;
        if (isFirst) tracking.LogBoosterUsed();
    }

    /// <summary>Called after <see cref="IncrementBoosterUsed"/> on the player's first day. Reports the first boost of that day.</summary>
    public void SetUsedBoosterFirstSession(ITrackingManager tracking)
    {
        if (_usedBoosterFirstSession) return;
        tracking.LogFirstSessionBoosterUsed();
        _usedBoosterFirstSession = true;
    }
}
