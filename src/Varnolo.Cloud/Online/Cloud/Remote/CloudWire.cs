using System.Text.Json.Serialization;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>The requests that a game can send to a server. They are sent by name.</summary>
internal enum CloudRequest { Read, Find, Count, Write, Call, Players, Values, File, Listen, ListenAll, End }

/// <summary>
/// The format of requests and responses between a game and a server. They are written by <see cref="StoredValue"/>, which
/// preserves the type of each value.
/// </summary>
internal static class CloudWire
{
    /// <summary>The path at which a server accepts connections.</summary>
    public const string Route = "/cloud";

    /// <summary>The methods that the two sides can call on each other.</summary>
    public const string Greet = "Greet", SignIn = "SignIn", Ask = "Ask", Tell = "Tell";

    /// <summary>How long a connection can be silent before either side closes it, and how often each sends a keep-alive message.</summary>
    public static readonly TimeSpan SilenceTimeout = TimeSpan.FromSeconds(10), KeepAlive = TimeSpan.FromSeconds(3);

    private const int MaxErrorLength = 300;

    private const string Answer = "answer", Error = "error", Message = "message", Path = "path", Fields = "fields", Version = "version", Kind = "kind";

    public static string Write(object? value) => StoredValue.WriteMessage(CloudValue.From(value));

    public static string WriteResponse(object? value) => Write(new Dictionary<string, object?> { [Answer] = value });

    /// <remarks>Shortens the message, because it may repeat what a client has sent.</remarks>
    public static string WriteFailure(CloudException failure) => Write(new Dictionary<string, object?>
    {
        [Error] = (long)failure.Code,
        [Message] = Shorten(failure.Message),
    });

    /// <summary>Limits the length of an error message and removes invalid characters.</summary>
    public static string Shorten(string message) =>
        string.Concat(message.Take(MaxErrorLength).Where(static letter => letter != '\0' && !char.IsSurrogate(letter)));

    /// <exception cref="CloudException">The other side has reported a failure.</exception>
    public static object? ReadResponse(string? text)
    {
        var answer = ReadMap(text);
        if (answer.TryGetValue(Error, out var code)) throw new CloudException((CloudError)Get<long>(code), Shorten(answer.Get<string>(Message)));
        return answer.GetValueOrDefault(Answer);
    }

    public static IReadOnlyDictionary<string, object?> ReadMap(string? text)
    {
        try
        {
            return Get<IReadOnlyDictionary<string, object?>>(StoredValue.Read(text ?? ""));
        }
        catch (FormatException exception)
        {
            throw new CloudException(CloudError.InvalidArgument, "The message cannot be read", exception);
        }
    }

    public static T Get<T>(this IReadOnlyDictionary<string, object?> map, string name) => Get<T>(map.GetValueOrDefault(name));

    public static T Get<T>(object? value) => value is T known
        ? known
        : throw new CloudException(CloudError.InvalidArgument, "A value in the message is missing or has the wrong type");

    /// <summary>Writes a document whose fields are already serialised as JSON. Doesn't parse them, which would take much longer.</summary>
    public static string WriteChange(DocumentChange change) => WriteObject(
        (Path, Newtonsoft.Json.JsonConvert.ToString(change.Path)),
        (Version, $"{change.Version}"),
        (Fields, change.Text ?? "null"));

    /// <summary>Converts the document to a change, as if it had just been written.</summary>
    public static DocumentChange ToChange(CloudDocument document) =>
        new($"{document.Path}", document.Version, document.Fields == null ? null : Write(document.Fields));

    /// <summary>Returns a response that contains a list of changes.</summary>
    public static string WriteChangesResponse(IEnumerable<DocumentChange> changes) =>
        WriteObject((Answer, $"[{string.Join(',', changes.Select(WriteChange))}]"));

    public static string WriteChangeResponse(DocumentChange change) => WriteObject((Answer, WriteChange(change)));

    /// <summary>Writes a JSON object whose values are already JSON. Copies them only once, because many games may request long saves together.</summary>
    private static string WriteObject(params ReadOnlySpan<(string Name, string Json)> properties)
    {
        var parts = new List<string>();
        foreach (var (name, json) in properties)
        {
            parts.Add(parts.Count == 0 ? "{\"" : ",\"");
            parts.AddRange([name, "\":", json]);
        }
        return string.Concat([.. parts, "}"]);
    }

    public static CloudDocument ToDocument(object? value)
    {
        var map = Get<IReadOnlyDictionary<string, object?>>(value);
        return new(CloudPath.Parse(map.Get<string>(Path)), map.GetValueOrDefault(Fields) as IReadOnlyDictionary<string, object?>, map.Get<long>(Version));
    }

    public static IReadOnlyList<CloudDocument> ToDocuments(object? value) => [.. Get<IReadOnlyList<object?>>(value).Select(ToDocument)];

    public static object From(DocumentQuery query) => new Dictionary<string, object?>
    {
        [Path] = $"{query.Collection}",
        ["filters"] = query.Filters.Select(static filter => (object?[])[filter.Field, (long)filter.Comparison, filter.Value]),
        ["order"] = query.Order,
        ["isDescending"] = query.IsDescending,
        ["limit"] = query.Limit,
    };

    public static DocumentQuery ToQuery(IReadOnlyDictionary<string, object?> map)
    {
        var query = new DocumentQuery(CloudPath.Parse(map.Get<string>(Path)));
        foreach (var filter in map.Get<IReadOnlyList<object?>>("filters"))
        {
            if (Get<IReadOnlyList<object?>>(filter) is not [string field, long comparison, var value])
                throw new CloudException(CloudError.InvalidArgument, "Invalid filter");
            query = query.Where(field, (Comparison)comparison, value);
        }
        if (map.GetValueOrDefault("order") is string order) query = map.Get<bool>("isDescending") ? query.OrderByDescending(order) : query.OrderBy(order);
        if (map.GetValueOrDefault("limit") is long limit) query = query.Take((int)Math.Clamp(limit, 0, int.MaxValue));
        return query;
    }

    public static object From(DocumentWrite write) =>
        new Dictionary<string, object?> { [Path] = $"{write.Path}", [Kind] = (long)write.Kind, [Fields] = write.Fields };

    public static DocumentWrite ToWrite(object? value)
    {
        var map = Get<IReadOnlyDictionary<string, object?>>(value);
        var kind = map.Get<long>(Kind);
        if (kind is < 0 or > (long)WriteKind.Delete) throw new CloudException(CloudError.InvalidArgument, "Invalid write request");
        return new((WriteKind)kind, CloudPath.Parse(map.Get<string>(Path)), map.Get<IReadOnlyDictionary<string, object?>>(Fields));
    }
}

/// <summary>Generated code for the types that the connection serialises. It avoids reflection at run time.</summary>
[JsonSerializable(typeof(string))]
[JsonSerializable(typeof(long))]
internal sealed partial class CloudWireTypes : JsonSerializerContext;
