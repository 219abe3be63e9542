using Newtonsoft.Json;
using Varnolo.Match.Duels;

namespace Varnolo.Online;

/// <summary>The player's last moves in a duel, which the referee hasn't accepted yet. Empty if the player has won and only has to be paid.</summary>
/// <param name="Number">The position of the first of these moves in the duel's record.</param>
public sealed record UnsentMoves(
    [property: JsonProperty("matchId")] string MatchId,
    [property: JsonProperty("number")] int Number,
    [property: JsonProperty("moves")] DuelAction[] Moves)
{
    /// <summary>The value of <see cref="Cloud"/> if the player hasn't won a duel for trophies with these moves.</summary>
    public const string? NoVictory = null;

    [JsonProperty("olderMoves")] public OlderMove[] OlderMoves { get; init; } = [];

    /// <summary>If the player has won a duel for trophies with these moves, the cloud that has to confirm it. Otherwise <see cref="NoVictory"/>.</summary>
    [JsonProperty("cloud")] public string? Cloud { get; init; }

    /// <summary>When the moves were saved. This only matters after a victory.</summary>
    [JsonProperty("wonAt")] public DateTime SavedAt { get; init; }

    /// <summary>Whether the player has won a duel for trophies with these moves.</summary>
    [JsonIgnore] public bool HaveWonDuel => Cloud != NoVictory;

    public static UnsentMoves OnOlderBoard(string matchId, OlderMove[] moves) => new(matchId, Number: 0, Moves: []) { OlderMoves = moves };
}

/// <summary>A move on the older board.</summary>
/// <param name="Hash">The hash of the board before the move, which identifies the move instead of a number.</param>
public sealed record OlderMove([property: JsonProperty("hash")] string Hash, [property: JsonProperty("move")] string Text);
