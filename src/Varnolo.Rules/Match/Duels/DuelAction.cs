using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Duels;

public enum DuelActionKind
{
    Sow,
    Boost,

    /// <summary>The turn passes, since its time is over.</summary>
    TimedOut,

    /// <summary>A player is gone, or counts as gone: the other one wins.</summary>
    Left,
}

/// <summary>
/// One entry of a duel's record. Players ask for it, the referee writes it down, and its number is its place in the
/// order of all. A slot is told as the player who acts sees it.
/// </summary>
public sealed record DuelAction
{
    [JsonConverter(typeof(StringEnumConverter))] public required DuelActionKind Kind { get; init; }

    /// <summary>Who sows, boosts, let the time run out or left.</summary>
    public required string Player { get; init; }
    public int Slot { get; init; }
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public string? Boost { get; init; }

    /// <summary>The referee counts a player as gone who has let too many turns pass. Nobody else can say that.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Ignore)] public bool IsOutOfTime { get; init; }

    /// <summary>Why a match has ended if the referee says that somebody has left.</summary>
    public const string ByReferee = "Left the duel", OutOfTime = "Let the duel's time pass";

    /// <summary>What a player does on the board as a record; null for moves that are nobody's own.</summary>
    /// <param name="player">Who sits at the board and made the move.</param>
    public static DuelAction? Of(Move move, string player) => move.MoveData switch
    {
        SowMoveData sow when move.MoveType == MoveType.Sow && sow.PlayerId == player => new()
        {
            Kind = DuelActionKind.Sow,
            Player = player,
            Slot = sow.SlotIndex,
        },
        BoostMoveData boost when move.MoveType == MoveType.Boost && boost.PlayerId == player =>
            new() { Kind = DuelActionKind.Boost, Player = player, Slot = boost.TargetSlot, Boost = boost.BoostType },
        _ => null,
    };

    /// <summary>The move on the board of whoever sits there; null for what is no move, or names no slot.</summary>
    public Move? ToMove(MatchParameters seat)
    {
        if (!BoardStateOperations.IsSlot(Slot)) return null;
        var slot = Player == seat.PlayerId ? Slot : Seat.Turn(Slot);
        return Kind switch
        {
            DuelActionKind.Sow => new(MoveType.Sow, new SowMoveData { PlayerId = Player, SlotIndex = slot }),
            DuelActionKind.Boost when BoostMoves.Create(Boost, Player, slot, seat) is { } boost => new(MoveType.Boost, boost),
            DuelActionKind.Left => new(
                MoveType.AbortMatch,
                new AbortMatchMoveData { PlayerId = MoveOwner.SystemId, AbortingPlayerId = Player, AbortReason = IsOutOfTime ? OutOfTime : ByReferee }),
            _ => null,
        };
    }
}
