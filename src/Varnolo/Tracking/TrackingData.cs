using Newtonsoft.Json;

namespace Varnolo.Tracking;

/// <summary>Records what is only reported once in a player's life. Saved in the player's profile.</summary>
public sealed class TrackingData
{
    [JsonProperty("firstStarChestUnlocked")] private bool _firstStarChestUnlocked;
    [JsonProperty("usedBoosterFirstSession")] private bool _usedBoosterFirstSession;
    [JsonProperty("boosterUsed")] private int _boosterUsed;

    [JsonIgnore] public bool FirstStarChestUnlocked => _firstStarChestUnlocked;

    public void SetFirstStarChestUnlocked() => _firstStarChestUnlocked = true;

    /// <summary>Call it for every boost that the player uses.</summary>
    public void IncrementBoosterUsed(ITrackingManager tracking)
    {
        if (_boosterUsed++ == 0) tracking.LogBoosterUsed();
    }

    /// <summary>Call it for every boost that is used on the player's first day, after <see cref="IncrementBoosterUsed"/>.</summary>
    public void SetUsedBoosterFirstSession(ITrackingManager tracking)
    {
        if (_usedBoosterFirstSession) return;
        tracking.LogFirstSessionBoosterUsed();
        _usedBoosterFirstSession = true;
    }
}
