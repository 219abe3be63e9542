using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Match.Engine;

/// <summary>
/// Reads back what may be of several classes. A text beside or inside the data tells the kind, and only a table here
/// tells the class: whoever wrote the text can't make us build anything else.
/// </summary>
internal abstract class KindConverter<T>(string kindName, Dictionary<string, Type> classes) : JsonConverter where T : class
{
    public override bool CanWrite => false;

    public override bool CanConvert(Type objectType) => typeof(T).IsAssignableFrom(objectType);

    /// <summary>Data of an unknown kind is left out.</summary>
    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer) =>
        reader.TokenType == JsonToken.Null ? null : Read(JObject.Load(reader), serializer);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();

    private T? Read(JObject json, JsonSerializer serializer) =>
        (string?)json[kindName] is { } kind && classes.TryGetValue(kind, out var type) ? (T?)json.ToObject(type, serializer) : null;
}

internal sealed class BoardLayoutConverter() : KindConverter<BoardLayout>(nameof(BoardLayout.Type), new()
{
    [BoardLayoutType.Classic] = typeof(ClassicBoardLayout),
    [BoardLayoutType.Custom] = typeof(CustomBoardLayout),
    [BoardLayoutType.Random] = typeof(RandomBoardLayout),
    [BoardLayoutType.Distributed] = typeof(DistributedBoardLayout),
});

internal sealed class MatchModifierConverter() : KindConverter<IMatchModifier>(nameof(IMatchModifier.MatchHandlerType), new()
{
    [MatchModifierType.AlternatingStartingPlayer] = typeof(AlternatingStartingPlayerModifier),
    [MatchModifierType.YnwaHint] = typeof(YNWAHintModifier),
    [MatchModifierType.KeepPlaying] = typeof(KeepPlayingModifier),
    [MatchModifierType.TimedMode] = typeof(TimedModeModifier),
    [MatchModifierType.ExtraMoveMode] = typeof(ExtraMoveModifier),
    [MatchModifierType.CaptureMode] = typeof(CaptureModifier),
    [MatchModifierType.BoostMode] = typeof(BoostModifier),
    [MatchModifierType.StoneSpeed] = typeof(StoneSpeedMatchModifier),
    [MatchModifierType.Tutorial] = typeof(TutorialMatchModifier),
});

internal sealed class MatchMetadataConverter() : KindConverter<MatchMetadata>(nameof(MatchMetadata.MetadataType), new()
{
    [MatchMetadataType.PvE] = typeof(PvEMatchMetadata),
    [MatchMetadataType.PvP] = typeof(PvPMatchMetadata),
    [MatchMetadataType.Default] = typeof(MatchMetadata),
});
