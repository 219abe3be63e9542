using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Match.Engine;
using Varnolo.Match.Older.Sync;

namespace Varnolo.Match.Older;

/// <summary>A sow, or a powerup used on a slot. Slots are numbered from the player's side: 0 to 5 are their own pits, 7 to 12 the opponent's.</summary>
public readonly record struct BoardMove(string? PlayerId, int SlotIndex, string? PowerupId = null) : IBoardMove<BoardMove>
{
    /// <summary>When the move was received. Null for the player's own moves.</summary>
    public DateTime? Timestamp { get; init; }

    public bool IsSow => string.IsNullOrEmpty(PowerupId);

    public BoardMove WithTimestamp(DateTime time) => this with { Timestamp = time };

    /// <summary>The slot as the board numbers it, from player one's first pit.</summary>
    public int GetInitiatingSlot(MatchConfig match) => PlayerId == match.Player2Id ? Seat.Rotate(SlotIndex) : SlotIndex;

    public string ToJson() => BoardText.Write(this);

    /// <summary>Reads a move from text, or returns false if it isn't one. Whether the rules allow the move isn't checked.</summary>
    public static bool TryParse(string text, out BoardMove move)
    {
        move = default;
        try
        {
            var json = JObject.Parse(text);
            if (json[nameof(SlotIndex)] is not { Type: JTokenType.Integer } slot) return false;
            if (json[nameof(PlayerId)] is not { Type: JTokenType.String } player) return false;
            var powerup = json[nameof(PowerupId)] is { Type: JTokenType.String } id ? (string?)id : null;
            move = new BoardMove((string?)player, (int)slot, powerup);
            return true;
        }
        catch (Exception exception) when (exception is JsonException or OverflowException)
        {
            return false;
        }
    }
}
