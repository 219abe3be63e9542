using System.Text.Json.Serialization;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>What a game can ask a server for. The names travel.</summary>
internal enum CloudRequest { Read, Find, Count, Write, Call, Players, Values, File, Listen, ListenAll, End }

/// <summary>
/// How questions and answers look between a game and a server: texts of <see cref="StoredValue"/>, so that each value comes
/// back as what it was.
/// </summary>
internal static class CloudWire
{
    /// <summary>Where a server answers.</summary>
    public const string Route = "/cloud";

    /// <summary>What the two can call at the other.</summary>
    public const string Greet = "Greet", SignIn = "SignIn", Ask = "Ask", Tell = "Tell";

    /// <summary>Both ends find a line dead that has been silent for so long; each says something a few times within it.</summary>
    public static readonly TimeSpan Silence = TimeSpan.FromSeconds(10), KeepAlive = TimeSpan.FromSeconds(3);

    private const int LongestMessage = 300;

    private const string Answer = "answer", Error = "error", Message = "message", Path = "path", Fields = "fields", Version = "version", Kind = "kind";

    public static string Write(object? value) => StoredValue.Write(CloudValue.From(value), null);

    public static string WriteAnswer(object? value) => Write(new Dictionary<string, object?> { [Answer] = value });

    /// <remarks>The message may repeat what somebody has sent, at any length and with what is no letter.</remarks>
    public static string WriteFailure(CloudException failure) => Write(new Dictionary<string, object?>
    {
        [Error] = (long)failure.Code,
        [Message] = Shorten(failure.Message),
    });

    /// <summary>What the other end says of a failure goes into the log, and may be of any length.</summary>
    public static string Shorten(string message) =>
        string.Concat(message.Take(LongestMessage).Where(static letter => letter != '\0' && !char.IsSurrogate(letter)));

    /// <exception cref="CloudException">The other end has answered with a failure.</exception>
    public static object? ReadAnswer(string? text)
    {
        var answer = ReadMap(text);
        return answer.TryGetValue(Error, out var code)
            ? throw new CloudException((CloudError)Get<long>(code), Shorten(Get<string>(answer.GetValueOrDefault(Message))))
            : answer.GetValueOrDefault(Answer);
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

    public static T Get<T>(object? value) => value is T known ? known : throw new CloudException(CloudError.InvalidArgument, "The message lacks something");

    /// <summary>The same for a document that stands there as text already.</summary>
    public static string Write(DocumentChange change) =>
        $$"""{"{{Path}}":{{Newtonsoft.Json.JsonConvert.ToString(change.Path)}},"{{Version}}":{{change.Version}},"{{Fields}}":{{change.Text ?? "null"}}}""";

    /// <summary>The document as if it had just been written.</summary>
    public static DocumentChange ToChange(CloudDocument document) =>
        new($"{document.Path}", document.Version, document.Fields == null ? null : Write(document.Fields));

    /// <summary>The answer that holds these.</summary>
    public static string WriteAnswer(IEnumerable<DocumentChange> changes) => $$"""{"{{Answer}}":[{{string.Join(',', changes.Select(Write))}}]}""";

    public static string WriteAnswer(DocumentChange change) => $$"""{"{{Answer}}":{{Write(change)}}}""";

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
            query = Get<IReadOnlyList<object?>>(filter) is [string field, long comparison, var value]
                ? query.Where(field, (Comparison)comparison, value)
                : throw new CloudException(CloudError.InvalidArgument, "That is no filter");
        if (map.GetValueOrDefault("order") is string order) query = map.Get<bool>("isDescending") ? query.OrderByDescending(order) : query.OrderBy(order);
        return map.GetValueOrDefault("limit") is long limit ? query.Take((int)Math.Clamp(limit, 0, int.MaxValue)) : query;
    }

    public static object From(DocumentWrite write) =>
        new Dictionary<string, object?> { [Path] = $"{write.Path}", [Kind] = (long)write.Kind, [Fields] = write.Fields };

    public static DocumentWrite ToWrite(object? value)
    {
        var map = Get<IReadOnlyDictionary<string, object?>>(value);
        return map.Get<long>(Kind) is >= 0 and <= (long)WriteKind.Delete and var kind
            ? new((WriteKind)kind, CloudPath.Parse(map.Get<string>(Path)), map.Get<IReadOnlyDictionary<string, object?>>(Fields))
            : throw new CloudException(CloudError.InvalidArgument, "That is no write");
    }
}

/// <summary>Lets the line write its own few types without looking at them while the game runs.</summary>
[JsonSerializable(typeof(string))]
[JsonSerializable(typeof(long))]
internal sealed partial class CloudWireTypes : JsonSerializerContext;
