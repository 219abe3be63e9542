using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Duels;

public enum DuelActionKind
{
    Sow,
    Boost,

    /// <summary>The turn ends because its time is up.</summary>
    TimedOut,

    /// <summary>A player has left, or counts as having left. The opponent wins.</summary>
    Left,
}

/// <summary>
/// One entry of a duel's record. Players request it, and the referee records it. Its number is its position in the
/// record. Slots are numbered from the acting player's seat.
/// </summary>
public sealed record DuelAction
{
    [JsonConverter(typeof(StringEnumConverter))] public required DuelActionKind Kind { get; init; }

    /// <summary>The player who sows, uses a boost, runs out of time or leaves.</summary>
    public required string Player { get; init; }
    public int Slot { get; init; }
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public string? Boost { get; init; }

    /// <summary>Whether the player counts as having left because they let too many turns pass. Only the referee can decide that.</summary>
    [JsonProperty("IsOutOfTime", DefaultValueHandling = DefaultValueHandling.Ignore)] public bool HasLetTurnsPass { get; init; }

    /// <summary>The abort reasons for players who left, and for those who let too many turns pass.</summary>
    public const string LeftReason = "Left the duel", LetTurnsPassReason = "Let the duel's time pass";

    /// <summary>Converts a move on a player's board to a record entry. Null for moves that this player didn't make.</summary>
    /// <param name="player">The player at this board.</param>
    public static DuelAction? Of(Move move, string player) => move.MoveData switch
    {
        SowMoveData sow when move.MoveType == MoveType.Sow && sow.PlayerId == player => new()
        {
            Kind = DuelActionKind.Sow,
            Player = player,
            Slot = sow.SlotIndex,
        },
        BoostMoveData boost when move.MoveType == MoveType.Boost && boost.PlayerId == player => new()
        {
            Kind = DuelActionKind.Boost,
            Player = player,
            Slot = boost.TargetSlot,
            Boost = boost.BoostType,
        },
        _ => null,
    };

    /// <summary>Converts the entry to a move on the board of one player. Null if it isn't a move or its slot is invalid.</summary>
    public Move? ToMove(MatchParameters parameters)
    {
        if (!BoardStateOperations.IsSlot(Slot)) return null;
        var slot = Player == parameters.PlayerId ? Slot : Seat.Rotate(Slot);
        return Kind switch
        {
            DuelActionKind.Sow => new(MoveType.Sow, new SowMoveData { PlayerId = Player, SlotIndex = slot }),
            DuelActionKind.Boost when BoostMoves.Create(Boost, Player, slot, parameters) is { } boost => new(MoveType.Boost, boost),
            DuelActionKind.Left => new(MoveType.AbortMatch, new AbortMatchMoveData
            {
                PlayerId = MoveOwner.SystemId,
                AbortingPlayerId = Player,
                AbortReason = HasLetTurnsPass ? LetTurnsPassReason : LeftReason,
            }),
            _ => null,
        };
    }
}
