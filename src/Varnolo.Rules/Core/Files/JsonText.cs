using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Varnolo.Core.Files;

public static class JsonText
{
    // A text that looks like a date stays the text that it is.
    private static readonly JsonSerializerSettings Settings = new() { DateParseHandling = DateParseHandling.None };

    /// <summary>Throws when the text holds nothing of this kind.</summary>
    [DynamicDependency(DynamicallyAccessedMemberTypes.PublicMethods | DynamicallyAccessedMemberTypes.PublicConstructors, typeof(Dictionary<string, JToken>))] // For what a newer version has written.
    public static T Read<T>(string text) where T : class =>
        JsonConvert.DeserializeObject<T>(text, Settings) ?? throw new JsonException($"There is no {typeof(T).Name} in the text");

    /// <summary>Whether the text is one whole JSON object or list: nothing cut off, nothing after its end.</summary>
    public static bool IsWhole(string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) return false;
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        try
        {
            if (!reader.Read() || reader.TokenType is not (JsonToken.StartObject or JsonToken.StartArray)) return false;
            var isClosed = false;
            while (reader.Read()) isClosed = reader.Depth == 0;
            return isClosed;
        }
        catch (JsonException)
        {
            return false;
        }
    }
}
