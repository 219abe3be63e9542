using System.Text.Json;
using System.Text.Json.Serialization;

namespace Varnolo.Server;

/// <summary>
/// Writes a long string in pieces. Writing it in one go would need a buffer of six times its length, which the thread would then keep for the next string.
/// </summary>
sealed class ChunkedText : JsonConverter<string>
{
    private const int ChunkLength = 4096;

    public override string? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.GetString();

    public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options)
    {
        var rest = value.AsSpan();
        for (; rest.Length > ChunkLength; rest = rest[ChunkLength..]) writer.WriteStringValueSegment(rest[..ChunkLength], isFinalSegment: false);
        writer.WriteStringValueSegment(rest, isFinalSegment: true);
    }
}
