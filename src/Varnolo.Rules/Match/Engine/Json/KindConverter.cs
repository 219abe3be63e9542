/*
 * Turns JSON objects into board layouts, match modifiers and metadata of the right class. The base
 * class loads the whole object, reads the kind from one of its properties and looks the class up
 * in the table that the derived converter passes in. The class found there is then filled from the
 * same object.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Match.Engine;

/// <summary>
/// Deserialises values that can be of several classes. A string in the data names the kind, and only the table here maps
/// kinds to classes, so that untrusted data can't create other objects.
/// </summary>
internal abstract class KindConverter<T>(string kindProperty, Dictionary<string, Type> classes) : JsonConverter where T : class
{
    /// <summary>
    /// Newtonsoft.Json then writes these values in its default way and doesn't call WriteJson,
    /// which therefore only throws.
    /// </summary>
    public override bool CanWrite => false;

    public override bool CanConvert(Type objectType) => typeof(T).IsAssignableFrom(objectType);

    /// <summary>Returns null for data of an unknown kind.</summary>
    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer) =>
        reader.TokenType == JsonToken.Null ? null : Read(JObject.Load(reader), serializer);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();

    private T? Read(JObject json, JsonSerializer serializer)
    {
        // A missing property gives null. The name comes from nameof and the table compares kinds
        // case-sensitively, so renaming the C# property or changing the case of a kind makes
        // existing data read as null.
        var kind = (string?)json[kindProperty];
        if (kind == null || !classes.TryGetValue(kind, out var type)) return null;
        return (T?)json.ToObject(type, serializer);
    }
}

internal sealed class BoardLayoutConverter() : KindConverter<BoardLayout>(nameof(BoardLayout.Type), new()
{
    [BoardLayoutType.Classic] = typeof(ClassicBoardLayout),
    [BoardLayoutType.Custom] = typeof(CustomBoardLayout),
    [BoardLayoutType.Random] = typeof(RandomBoardLayout),
    [BoardLayoutType.Distributed] = typeof(DistributedBoardLayout),
});

/// <summary>
/// A new modifier class needs an entry here, or its data is read as null.
/// </summary>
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

/// <summary>
/// The default kind maps to the base class itself, so such data keeps only the common properties.
/// </summary>
internal sealed class MatchMetadataConverter() : KindConverter<MatchMetadata>(nameof(MatchMetadata.MetadataType), new()
{
    [MatchMetadataType.PvE] = typeof(PvEMatchMetadata),
    [MatchMetadataType.PvP] = typeof(PvPMatchMetadata),
    [MatchMetadataType.Default] = typeof(MatchMetadata),
});
