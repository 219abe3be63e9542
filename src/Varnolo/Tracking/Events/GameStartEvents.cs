/*
 * Builds the events for requesting and for starting a game. Each event has a record with its data,
 * and SetParameters copies the values of that record one by one into a new map under the keys of
 * the tracking constants. The constructor that takes a record does this conversion and passes the
 * map on, while the primary constructor accepts a map that is already complete.
 */
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when a game starts.</summary>
public sealed class GameStartEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameStart, parameters)
{
    /// <summary>
    /// Reads the record once, so the event needs complete data at this point.
    /// </summary>
    public GameStartEvent(GameStartEventData data) : this(SetParameters(data)) { }

    /// <summary>
    /// Values that the caller leaves out are reported with the defaults of the record: 0 for the
    /// streak, the loading time and the game count, but null for the ids and cosmetics.
    /// </summary>
    public static ParameterMap SetParameters(GameStartEventData data) => new()
    {
        [Parameter.GameMode] = data.GameMode,
        [Parameter.PerkEquipped] = data.PerkEquipped,
        [Parameter.FirstMove] = data.FirstMove,
        [Parameter.MapLevel] = data.MapLevel,
        [Parameter.GameId] = data.GameId,
        [Parameter.OpponentId] = data.OpponentId,
        [Parameter.OpponentPerkEquipped] = data.OpponentPerkEquipped,
        [Parameter.IsInfiniteLives] = data.IsInfiniteLives,
        [Parameter.StreakNumber] = data.StreakNumber,
        [Parameter.GameCount] = data.GameCount,
        [Parameter.GameLoadingTime] = data.GameLoadingTime,
        [Parameter.BoardOwnership] = data.BoardOwnership,
        [Parameter.StoneOwnership] = data.StoneOwnership,
        [Parameter.BoardEquipped] = data.BoardEquipped,
        [Parameter.StoneEquipped] = data.StoneEquipped,
    };
}

/// <param name="MapLevel">The player's next saga level.</param>
/// <param name="PerkEquipped">The perk that the player brings. Empty if there is none.</param>
/// <param name="BoardOwnership">The cosmetics that the player owns and uses, as strings formatted by the caller.</param>
public sealed record GameStartEventData(
    string? GameMode, bool FirstMove, int MapLevel, string? PerkEquipped, string? GameId = null, string? OpponentId = null,
    string? OpponentPerkEquipped = null, bool IsInfiniteLives = false, int? StreakNumber = 0, int? GameLoadingTime = 0, int? GameCount = 0,
    string? BoardOwnership = null, string? StoneOwnership = null, string? BoardEquipped = null, string? StoneEquipped = null);

/// <summary>Reported when the player requests a game.</summary>
internal sealed class GameInitiateEvent(ParameterMap parameters) : AnalyticEvent(Constants.Events.GameInitiate, parameters)
{
    /// <summary>
    /// Converts the data in the same way as GameStartEvent.
    /// </summary>
    public GameInitiateEvent(GameInitiateEventData data) : this(SetParameters(data)) { }

    /// <summary>
    /// Reports the boosts, which the start event doesn't have. The property is called
    /// BoostEquipped, but the key is BoostsEquipped.
    /// </summary>
    public static ParameterMap SetParameters(GameInitiateEventData data) => new()
    {
        [Parameter.GameMode] = data.GameMode,
        [Parameter.PerkEquipped] = data.PerkEquipped,
        [Parameter.BoostsEquipped] = data.BoostEquipped,
        [Parameter.GameId] = data.GameId,
        [Parameter.OpponentId] = data.OpponentId,
        [Parameter.GameCount] = data.GameCount,
        [Parameter.IsInfiniteLives] = data.IsInfiniteLives,
    };
}

/// <summary>
/// Has no default values, unlike GameStartEventData, so the caller must decide on each value, even
/// if it is null.
/// </summary>
internal sealed record GameInitiateEventData(
    string? GameMode, string? PerkEquipped, string? BoostEquipped, string? GameId, string? OpponentId, int? GameCount, bool IsInfiniteLives);
