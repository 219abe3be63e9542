using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

/// <summary>Something that happens in a match, or that a player requests.</summary>
[JsonConverter(typeof(MoveConverter))]
public sealed record Move(string MoveType, MoveData? MoveData = null);

/// <summary>An immutable record of a move that has been played, and the resulting board.</summary>
public sealed record ProcessedMove(Move MovePlayed, BoardStateData ResultingBoardState)
{
    /// <summary>The move's number, for code that counts the moves of a match. The engine leaves it at 0.</summary>
    public int Index { get; init; }

    [JsonIgnore] public string MoveType => MovePlayed.MoveType;

    /// <summary>Creates a move of the engine itself.</summary>
    internal static ProcessedMove BySystem(string moveType, MoveData data, BoardStateData board)
    {
        var move = new Move(moveType, data with { PlayerId = MoveOwner.SystemId });
        return new ProcessedMove(move, board);
    }
}

/// <summary>The data of a move. Each type of move has its own record.</summary>
public record MoveData
{
    /// <summary>The player who made the move.</summary>
    public string? PlayerId { get; init; }
}
