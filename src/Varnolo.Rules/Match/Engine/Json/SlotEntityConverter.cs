/*
 * Reads a slot's entity from JSON by loading the whole object, so that the entity's type is known
 * before its data is converted, whatever the order of the properties.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Match.Engine;

/// <summary>Deserialises an object in a slot. The class of its data depends on the entity's type.</summary>
internal sealed class SlotEntityConverter : JsonConverter<SlotEntity>
{
    public override bool CanWrite => false;

    public override SlotEntity? ReadJson(JsonReader reader, Type objectType, SlotEntity? existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        var json = JObject.Load(reader);
        var type = (string?)json[nameof(SlotEntity.EntityType)] ?? SlotEntityType.None;
        // Only stones keep their data; for any other type it is dropped. A missing type counts as
        // None, and a missing id becomes an empty string.
        var data = type == SlotEntityType.Stone ? json[nameof(SlotEntity.EntityData)]?.ToObject<StoneData>(serializer) : null;
        return new((string?)json[nameof(SlotEntity.Id)] ?? "", type, data);
    }

    public override void WriteJson(JsonWriter writer, SlotEntity? value, JsonSerializer serializer) => throw new NotSupportedException();
}
