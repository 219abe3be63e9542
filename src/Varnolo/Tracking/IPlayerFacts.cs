using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// All that reports read of the player. Initialised once the player's data are loaded; what nobody answers yet is 0 or
/// nothing.
/// </summary>
public interface IPlayerFacts : IService
{
    string? PlayerId => null;

    int Gems => 0;
    int Coins => 0;

    /// <summary>Lives that can be used now.</summary>
    int Lives => 0;
    bool HasInfiniteLives => false;

    /// <summary>The boosts in the player's inventory by id, perks left out, in the inventory's order.</summary>
    IEnumerable<KeyValuePair<string, int>> Boosts => [];

    /// <summary>The id of the perk in the loadout.</summary>
    string? PerkEquipped => null;

    int TotalStars => 0;

    /// <summary>The saga level that waits for the player: one more than the highest one won.</summary>
    int NextLevel => 1;

    /// <summary>How often the player has tried a saga level, or null when it is not on the map yet.</summary>
    int? GetTimesPlayed(int level) => null;

    int OnlineMatchesPlayed => 0;
    int CompletedPurchases => 0;
    int Sessions => 0;

    /// <summary>Whole days since the player first came.</summary>
    int DaysSinceFirstJoining => 0;

    /// <summary>What has been reported once and never again. Kept with the player's profile.</summary>
    TrackingData? TrackingData => null;
}
