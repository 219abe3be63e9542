using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>The player's data for reports. The service is initialised once the data is loaded. Values that aren't available yet are 0 or empty.</summary>
public interface IPlayerFacts : IService
{
    string? PlayerId => null;

    int Gems => 0;
    int Coins => 0;

    /// <summary>The number of lives that can be used now.</summary>
    int Lives => 0;
    bool HasInfiniteLives => false;

    /// <summary>The number of each boost in the player's inventory, by id. Excludes perks, and keeps the inventory's order.</summary>
    IEnumerable<KeyValuePair<string, int>> Boosts => [];

    /// <summary>The id of the perk in the loadout.</summary>
    string? PerkEquipped => null;

    int TotalStars => 0;

    /// <summary>The player's next saga level: the highest level won, plus one.</summary>
    int NextLevel => 1;

    /// <summary>How many times the player has tried a saga level. Null if it isn't on the map yet.</summary>
    int? GetTimesPlayed(int level) => null;

    int OnlineMatchesPlayed => 0;
    int CompletedPurchases => 0;
    int Sessions => 0;

    /// <summary>The number of whole days since the player first joined.</summary>
    int DaysSinceFirstJoining => 0;

    /// <summary>Records which one-time events have been reported. Saved in the player's profile.</summary>
    TrackingData? TrackingData => null;
}
