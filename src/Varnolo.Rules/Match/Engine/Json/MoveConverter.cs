/*
 * Turns the JSON of a move into a Move whose data has the class that its type calls for. ReadJson
 * loads the whole object first, reads the type, and only then converts the data. Most types are
 * looked up in a table, while boosts go through FindBoostClass, which asks BoostMoves for the
 * class.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Match.Engine;

/// <summary>Deserialises a move. The class of its data depends on the move's type, and for boosts also on the boost's type.</summary>
internal sealed class MoveConverter : JsonConverter<Move>
{
    /// <summary>
    /// Boost is left out because its type alone doesn't settle the class. A type without an entry
    /// gets plain MoveData, so handlers that test for their own record won't match it.
    /// </summary>
    private static readonly Dictionary<string, Type> DataClasses = new()
    {
        [MoveType.Sow] = typeof(SowMoveData),
        [MoveType.Inventory] = typeof(InventoryChangeMoveData),
        [MoveType.KeepPlaying] = typeof(KeepPlayingMoveData),
        [MoveType.AbortMatch] = typeof(AbortMatchMoveData),
        [MoveType.VictoryCheat] = typeof(VictoryCheatMoveData),
        [MoveType.StartMatch] = typeof(StartMatchMoveData),
        [MoveType.StartRound] = typeof(StartRoundMoveData),
        [MoveType.StartTurn] = typeof(StartTurnMoveData),
        [MoveType.TurnTimedOut] = typeof(TimedOutMoveData),
        [MoveType.EndTurn] = typeof(EndTurnMoveData),
        [MoveType.EndRound] = typeof(EndRoundMoveData),
        [MoveType.EndMatch] = typeof(EndMatchMoveData),
        [MoveType.Capture] = typeof(CaptureMoveData),
        [MoveType.ExtraMove] = typeof(ExtraMoveData),
        [MoveType.ContinueMove] = typeof(ContinueMoveData),
        [MoveType.Hazard] = typeof(HazardMoveData),
        [MoveType.EmptyBoardSide] = typeof(EmptyBoardSideMoveData),
        [MoveType.ScoreVictory] = typeof(ScoreVictoryMoveData),
        [MoveType.ScoreDraw] = typeof(ScoreDrawMoveData),
    };

    /// <summary>
    /// Json.NET then writes moves in its default way and doesn't call WriteJson.
    /// </summary>
    public override bool CanWrite => false;

    public override Move? ReadJson(JsonReader reader, Type objectType, Move? existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        var json = JObject.Load(reader);
        var type = (string?)json[nameof(Move.MoveType)] ?? "";
        // Missing, null or non-object data gives a move without data, not an error.
        if (json[nameof(Move.MoveData)] is not JObject data) return new Move(type);
        var dataClass = type == MoveType.Boost ? FindBoostClass(data) : DataClasses.GetValueOrDefault(type);
        return new Move(type, (MoveData?)data.ToObject(dataClass ?? typeof(MoveData), serializer));
    }

    private static Type? FindBoostClass(JObject data)
    {
        // An unknown or missing boost type gives null, so ReadJson falls back to plain MoveData,
        // which BoostHandler.CanPlay rejects.
        var boostType = (string?)data[nameof(BoostMoveData.BoostType)];
        return BoostMoves.CreateEmpty(boostType)?.GetType();
    }

    public override void WriteJson(JsonWriter writer, Move? value, JsonSerializer serializer) => throw new NotSupportedException();
}
