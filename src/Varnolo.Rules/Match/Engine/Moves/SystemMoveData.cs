using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

// In all records below, "Player" is the owner of slots 0 to 6 and "Opponent" the owner of 7 to 13, whoever made the move.

/// <summary>The data of a move after which a player has to move: at the start of a turn, or again in the same turn.</summary>
public interface IPlayerToMove
{
    string? TurnPlayerId { get; }
}

public sealed record StartMatchMoveData : MoveData
{
    public required MatchParameters MatchParameters { get; init; }
}

public sealed record StartRoundMoveData : MoveData
{
    public int RoundIndex { get; init; }
    public bool HasMultipleRounds { get; init; }
    public required RoundParameters RoundParamaters { get; init; }
    public required MatchParameters MatchParameters { get; init; }
}

public sealed record StartTurnMoveData : MoveData, IPlayerToMove
{
    public string? TurnPlayerId { get; init; }
    public int TurnIndex { get; init; }
}

public sealed record TimedOutMoveData : MoveData;

internal sealed record HazardMoveData : MoveData
{
    public int SlotIndex { get; init; }
    public string? HazardName { get; init; }
    public int TurnsActive { get; init; }
}

public sealed record CaptureMoveData : MoveData
{
    public string? CapturingPlayerId { get; init; }

    /// <summary>The capturing player's own pit, in which the last stone of their sow has landed. That stone goes to their store too.</summary>
    public int LandingSlotIndex { get; init; }

    /// <summary>The other player's pit, which loses all its stones.</summary>
    public int OppositeSlotIndex { get; init; }
    public int StoreSlotIndex { get; init; }
}

public sealed record ExtraMoveData : MoveData, IPlayerToMove
{
    public string? TurnPlayerId { get; init; }
}

public sealed record ContinueMoveData : MoveData, IPlayerToMove
{
    public string? TurnPlayerId { get; init; }

    /// <summary>Whether the moves shown so far are void, so that the board must be replaced by the current one.</summary>
    [JsonIgnore] public bool IsCorrection { get; init; }
}

public sealed record EndTurnMoveData : MoveData
{
    public string? TurnPlayerId { get; init; }
}

/// <summary>The data of a move that names the winner of the round.</summary>
public abstract record VictoryMoveData : MoveData
{
    public string? WinningPlayerId { get; init; }
    public int PlayerScore { get; init; }
    public int OpponentScore { get; init; }
}

public sealed record EmptyBoardSideMoveData : VictoryMoveData
{
    public required string EmptySide { get; init; }
}

public sealed record ScoreVictoryMoveData : VictoryMoveData;

public sealed record ScoreDrawMoveData : MoveData
{
    /// <summary>The stones that were added.</summary>
    public required BoardStateData AddStonesBoardState { get; init; }
}

public sealed record EndRoundMoveData : MoveData
{
    public int PlayerScore { get; init; }
    public int OpponentScore { get; init; }
    public int TargetScore { get; init; }
    public int PlayerExtraMoveCount { get; init; }
    public int PlayerCaptureMoveCount { get; init; }
    public int OpponentExtraMoveCount { get; init; }
    public int OpponentCaptureMoveCount { get; init; }

    /// <summary>Whether the round ended because one side had no stones left, not because a player reached the target.</summary>
    public bool HasEmptySide { get; init; }
}

public sealed record EndMatchMoveData : MoveData
{
    public IReadOnlyList<EndRoundMoveData> EndRoundMoves { get; init; } = [];
    public string? WinningPlayerId { get; init; }
}
