using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

/// <summary>What happens, or is asked to happen.</summary>
[JsonConverter(typeof(MoveConverter))]
public sealed record Move(string MoveType, MoveData? MoveData = null);

/// <summary>A move that has happened, with the board after it. It never changes.</summary>
public sealed record ProcessedMove(Move MovePlayed, BoardStateData ResultingBoardState)
{
    /// <summary>For whoever numbers the moves of a match; the engine leaves it at 0.</summary>
    public int Index { get; init; }

    [JsonIgnore] public string MoveType => MovePlayed.MoveType;

    /// <summary>A move that the engine makes by itself.</summary>
    internal static ProcessedMove BySystem(string moveType, MoveData data, BoardStateData board) =>
        new(new(moveType, data with { PlayerId = MoveOwner.SystemId }), board);
}

/// <summary>What a move carries beside its type; each type has a record of its own.</summary>
public record MoveData
{
    /// <summary>Who made the move.</summary>
    public string? PlayerId { get; init; }
}
