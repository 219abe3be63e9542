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
        Name(json, "StateUpdateCounter").WriteValue(state.StateUpdateCounter);
        Name(json, "activePlayedId").WriteValue(state.ActivePlayedId);
        Write(Name(json, "Player1Slots"), state.Player1Slots);
        Write(Name(json, "Player2Slots"), state.Player2Slots);
        Name(json, "ActivePlayedId").WriteValue(state.ActivePlayedId);
    });

    public static string Write(BoardMove move) => Write(json =>
    {
        Name(json, "SlotIndex").WriteValue(move.SlotIndex);
        Name(json, "PowerupId").WriteValue(move.PowerupId);
        Name(json, "PlayerId").WriteValue(move.PlayerId);
        Name(json, "Timestamp").WriteValue(move.Timestamp);
        Name(json, "IsSow").WriteValue(move.IsSow);
    });

    private static void Write(JsonTextWriter json, BoardStatePlayerSlots side)
    {
        json.WriteStartObject();
        Name(json, "Slots");
        if (side.Slots == null) json.WriteNull();
        else
        {
            json.WriteStartArray();
            foreach (var slot in side.Slots) Write(json, slot);
            json.WriteEndArray();
        }
        Write(Name(json, "Store"), side.Store);
        json.WriteEndObject();
    }

    private static void Write(JsonTextWriter json, BoardStateSlot slot)
    {
        json.WriteStartObject();
        Name(json, "BallCollections");
        if (slot.BallCollections == null) json.WriteNull();
        else
        {
            json.WriteStartArray();
            foreach (var balls in slot.BallCollections)
            {
                json.WriteStartObject();
                Name(json, "StoneName").WriteValue(balls.StoneName);
                Name(json, "Count").WriteValue(balls.Count);
                json.WriteEndObject();
            }
            json.WriteEndArray();
        }
        json.WriteEndObject();
    }

    private static string Write(Action<JsonTextWriter> writeMembers)
    {
        using var text = new StringWriter(CultureInfo.InvariantCulture);
        using (var json = new JsonTextWriter(text))
        {
            json.WriteStartObject();
            writeMembers(json);
            json.WriteEndObject();
        }
        return text.ToString();
    }

    private static JsonTextWriter Name(JsonTextWriter json, string name)
    {
        json.WritePropertyName(name);
        return json;
    }
}
