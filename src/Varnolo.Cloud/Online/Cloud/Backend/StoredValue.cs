using System.Buffers;
using System.Globalization;
using System.Text;
using Newtonsoft.Json;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// Converts the values of documents to JSON that preserves their types. A value without a JSON type becomes an object with a single key that starts with "@",
/// for example {"@time": "…"}. Ordinary keys that start with "@" get a second "@": a field named "@time" is stored as "@@time".
/// </summary>
internal static class StoredValue
{
    /// <summary>The name of the field that contains the time in a stored <see cref="Timestamp"/>.</summary>
    public const string Time = "@time";

    private const string Mark = "@", Now = "@now", Number = "@number", SecondsFormat = "yyyy-MM-ddTHH:mm:ss";

    /// <summary>The number of levels around the documents in a message. They don't count towards the nesting limit.</summary>
    private const int EnvelopeLevels = 3;

    /// <summary>The deepest JSON that can be read: a message with a document at the nesting limit, in which a time or another special value adds a level.</summary>
    private const int MaxJsonDepth = EnvelopeLevels + NestingLimit.Max + 1;

    private const int NanosecondDigits = 9;

    /// <summary>Provides the JSON library with pooled buffers. Otherwise it would allocate one for each text, even for short ones.</summary>
    private sealed class JsonBufferPool : IArrayPool<char>
    {
        public static readonly JsonBufferPool Instance = new();

        public char[] Rent(int minimumLength) => ArrayPool<char>.Shared.Rent(minimumLength);

        public void Return(char[]? array)
        {
            if (array != null) ArrayPool<char>.Shared.Return(array);
        }
    }

    /// <summary>Writes a value that will be stored.</summary>
    /// <param name="now">Replaces <see cref="ServerTime.Now"/>.</param>
    public static string Write(object? value, Timestamp now) => Write(value, now, NestingLimit.Max);

    /// <summary>Writes a message between a game and a server. <see cref="ServerTime.Now"/> is only replaced when the server stores the value.</summary>
    public static string WriteMessage(object? value) => Write(value, now: null, EnvelopeLevels + NestingLimit.Max);

    /// <exception cref="FormatException">The text wasn't written by this class.</exception>
    public static object? Read(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text))
        {
            DateParseHandling = DateParseHandling.None,
            MaxDepth = MaxJsonDepth,
            ArrayPool = JsonBufferPool.Instance,
        };
        try
        {
            reader.Read();
            return Read(reader);
        }
        catch (Exception exception) when (exception is JsonException or InvalidCastException or ArgumentException or OverflowException)
        {
            throw new FormatException("The stored value cannot be parsed", exception);
        }
    }

    /// <summary>Returns the field name in a JSON string, or null if it's a marker such as "@time", which means that the object is a special value.</summary>
    public static string? ReadName(string text)
    {
        var key = ReplaceEscapeSequences(text[1..^1]);
        if (!IsMarked(key)) return key;
        // "@@time" is the field "@time", whereas "@time" itself is a marker.
        var keyWithoutMark = key[1..];
        return IsMarked(keyWithoutMark) ? keyWithoutMark : null;
    }

    /// <summary>Replaces JSON's escape sequences. A save can have thousands of names, for which the JSON library would be too slow.</summary>
    private static string ReplaceEscapeSequences(string text)
    {
        if (!text.Contains('\\')) return text;
        var plain = new StringBuilder(text.Length);
        for (var at = 0; at < text.Length; at++)
        {
            if (text[at] != '\\')
            {
                plain.Append(text[at]);
                continue;
            }
            at++;
            plain.Append(text[at] switch
            {
                'b' => '\b',
                'f' => '\f',
                'n' => '\n',
                'r' => '\r',
                't' => '\t',
                'u' => (char)ushort.Parse(text.AsSpan(at + 1, 4), NumberStyles.HexNumber, CultureInfo.InvariantCulture),
                var letter => letter,
            });
            if (text[at] == 'u') at += 4;
        }
        return plain.ToString();
    }

    /// <summary>Returns the names that lead to a field in a document's JSON.</summary>
    public static IEnumerable<string> Split(string field)
    {
        if (field.Contains('"') || field.Contains('\\'))
            throw new CloudException(CloudError.InvalidArgument, "A field name cannot contain quotes or backslashes");
        return NestingLimit.Split(field, '.').Select(DoubleMark);
    }

    /// <summary>Converts a time to a string. Strings sort in the same order as their times.</summary>
    public static string WriteTime(Timestamp time) =>
        $"{DateTime.UnixEpoch.AddSeconds(time.Seconds).ToString(SecondsFormat, CultureInfo.InvariantCulture)}.{time.Nanoseconds:D9}";

    private static string Write(object? value, Timestamp? now, int maxLevels)
    {
        var text = new StringWriter(CultureInfo.InvariantCulture);
        using (var writer = new JsonTextWriter(text) { ArrayPool = JsonBufferPool.Instance }) Write(writer, value, now, maxLevels);
        return text.ToString();
    }

    /// <param name="now">Replaces <see cref="ServerTime.Now"/>, unless it is null.</param>
    /// <param name="maxLevels">How many levels of maps and lists the value may have.</param>
    private static void Write(JsonTextWriter writer, object? value, Timestamp? now, int maxLevels)
    {
        var isNested = value is IReadOnlyDictionary<string, object?> or IReadOnlyList<object?>;
        if (isNested && maxLevels == 0) throw NestingLimit.CreateException();
        switch (value)
        {
            case IReadOnlyDictionary<string, object?> map:
                writer.WriteStartObject();
                foreach (var (name, item) in map)
                {
                    writer.WritePropertyName(RequireValid(DoubleMark(name)));
                    Write(writer, item, now, maxLevels - 1);
                }
                writer.WriteEndObject();
                break;
            case IReadOnlyList<object?> list:
                writer.WriteStartArray();
                foreach (var item in list) Write(writer, item, now, maxLevels - 1);
                writer.WriteEndArray();
                break;
            case StoredText storedText:
                writer.WriteRawValue(storedText.ToString());
                break;
            case ServerTime when now is { } serverTime:
                WriteMarked(Time, WriteTime(serverTime));
                break;
            case ServerTime:
                WriteMarked(Now, "");
                break;
            case Timestamp time:
                WriteMarked(Time, WriteTime(time));
                break;
            case double number when !double.IsFinite(number):
                WriteMarked(Number, number.ToString(CultureInfo.InvariantCulture));
                break;
            case string text:
                writer.WriteValue(RequireValid(text));
                break;
            default:
                writer.WriteValue(value);
                break;
        }

        void WriteMarked(string mark, string text)
        {
            writer.WriteStartObject();
            writer.WritePropertyName(mark);
            writer.WriteValue(text);
            writer.WriteEndObject();
        }
    }

    private static object? Read(JsonTextReader reader)
    {
        switch (reader.TokenType)
        {
            case JsonToken.StartArray:
                var list = new List<object?>();
                while (reader.Read() && reader.TokenType != JsonToken.EndArray) list.Add(Read(reader));
                return list;
            case JsonToken.StartObject:
                var map = new Dictionary<string, object?>();
                while (reader.Read() && reader.TokenType != JsonToken.EndObject)
                {
                    var name = (string)reader.Value!;
                    reader.Read();
                    map[RequireValid(name)] = Read(reader);
                }
                return Unmark(map);
            case JsonToken.String:
                return RequireValid((string)reader.Value!);
            case JsonToken.Null or JsonToken.Boolean or JsonToken.Float:
                return reader.Value;
            case JsonToken.Integer when reader.Value is long:
                return reader.Value;
            default:
                throw new FormatException($"Unexpected {reader.TokenType}");
        }
    }

    /// <summary>Returns the special value that a map stands for, or the map without the marks that were added to its keys.</summary>
    private static object Unmark(Dictionary<string, object?> map)
    {
        if (map.Count == 1)
        {
            if (map.TryGetValue(Time, out var time)) return ReadTime(time as string ?? "");
            if (map.ContainsKey(Now)) return ServerTime.Now;
            if (map.TryGetValue(Number, out var number)) return double.Parse((string)number!, CultureInfo.InvariantCulture);
        }
        // Nearly all maps can be returned as they are.
        if (!map.Keys.Any(IsMarked)) return map;
        return map.ToDictionary(static pair => IsMarked(pair.Key) ? pair.Key[1..] : pair.Key, static pair => pair.Value);
    }

    private static bool IsMarked(string name) => name.StartsWith(Mark, StringComparison.Ordinal);

    private static Timestamp ReadTime(string text)
    {
        var point = text.IndexOf('.');
        var time = DateTime.ParseExact(
            text.AsSpan(0, point), SecondsFormat, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal);
        var fraction = text.AsSpan(point + 1);
        if (fraction.Length > NanosecondDigits) throw new FormatException("The time is too precise");
        return Timestamp.From(time) with { Nanoseconds = int.Parse(fraction, NumberStyles.None, CultureInfo.InvariantCulture) };
    }

    /// <summary>
    /// Throws if a string contains characters that some databases can't read in JSON. A single one would break every search in its collection.
    /// </summary>
    private static string RequireValid(string text)
    {
        // Nearly all strings pass this quick check.
        if (!text.Contains('\0') && !text.AsSpan().ContainsAnyInRange('\uD800', '\uDFFF')) return text;
        for (var i = 0; i < text.Length; i++)
        {
            if (char.IsSurrogatePair(text, i)) i++;
            else if (text[i] == '\0' || char.IsSurrogate(text[i])) throw new CloudException(CloudError.InvalidArgument, "The text contains an invalid character");
        }
        return text;
    }

    /// <summary>Adds a second mark to an ordinary name that starts with one.</summary>
    private static string DoubleMark(string name) => IsMarked(name) ? Mark + name : name;
}
