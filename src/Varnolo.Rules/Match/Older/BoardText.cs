/*
 * Builds the JSON text of a board or a move token by token, so the order of the calls is the order
 * of the properties. Both internal entry points pass a callback to the private Write that owns the
 * writer: it opens the root object, lets the callback add the members, closes the object and
 * returns the text. The overloads for sides and slots nest their own objects inside that.
 * BoardState.GetHash hashes this text, so changing a name, its case, the order or the handling of
 * null changes the hash.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Varnolo.Match.Older;

/// <summary>
/// Serialises boards and moves for the network and for hashes. The names and their order are fixed, since all machines
/// must write the same text.
/// </summary>
internal static class BoardText
{
    public static string Write(BoardState state) => Write(json =>
    {
        WriteName(json, "StateUpdateCounter").WriteValue(state.StateUpdateCounter);
        WriteName(json, "activePlayedId").WriteValue(state.ActivePlayerId);
        Write(WriteName(json, "Player1Slots"), state.Player1Slots);
        Write(WriteName(json, "Player2Slots"), state.Player2Slots);
        // All machines expect the active player twice, under these misspelt names.
        WriteName(json, "ActivePlayedId").WriteValue(state.ActivePlayerId);
    });

    public static string Write(BoardMove move) => Write(json =>
    {
        WriteName(json, "SlotIndex").WriteValue(move.SlotIndex);
        WriteName(json, "PowerupId").WriteValue(move.PowerupId);
        WriteName(json, "PlayerId").WriteValue(move.PlayerId);
        WriteName(json, "Timestamp").WriteValue(move.Timestamp);
        WriteName(json, "IsSow").WriteValue(move.IsSow);
    });

    private static void Write(JsonTextWriter json, BoardStatePlayerSlots side)
    {
        json.WriteStartObject();
        WriteName(json, "Slots");
        // A null array is written as null and an empty one as [], so the two give different
        // hashes.
        if (side.Slots == null) json.WriteNull();
        else
        {
            json.WriteStartArray();
            foreach (var slot in side.Slots) Write(json, slot);
            json.WriteEndArray();
        }
        Write(WriteName(json, "Store"), side.Store);
        json.WriteEndObject();
    }

    /// <summary>
    /// Collections keep their array order, so the same stones grouped or ordered differently give
    /// different text. One collection of 4 stones named "a" gives
    /// {"BallCollections":[{"StoneName":"a","Count":4}]}.
    /// </summary>
    private static void Write(JsonTextWriter json, BoardStateSlot slot)
    {
        json.WriteStartObject();
        WriteName(json, "BallCollections");
        if (slot.BallCollections == null) json.WriteNull();
        else
        {
            json.WriteStartArray();
            foreach (var balls in slot.BallCollections)
            {
                json.WriteStartObject();
                WriteName(json, "StoneName").WriteValue(balls.StoneName);
                WriteName(json, "Count").WriteValue(balls.Count);
                json.WriteEndObject();
            }
            json.WriteEndArray();
        }
        json.WriteEndObject();
    }

    private static string Write(Action<JsonTextWriter> writeMembers)
    {
        using var text = new StringWriter(CultureInfo.InvariantCulture);
        // Disposing the JSON writer also closes the StringWriter, whose text can still be read
        // afterwards.
        using (var json = new JsonTextWriter(text))
        {
            json.WriteStartObject();
            writeMembers(json);
            json.WriteEndObject();
        }
        return text.ToString();
    }

    /// <summary>
    /// Returns the same writer so that the caller can chain the value or pass it to a nested Write.
    /// One value must follow before the next name.
    /// </summary>
    private static JsonTextWriter WriteName(JsonTextWriter json, string name)
    {
        json.WritePropertyName(name);
        return json;
    }
}
