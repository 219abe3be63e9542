using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Varnolo.Core.Files;

public static class JsonText
{
    // A text that looks like a date stays the text that it is.
    private static readonly JsonSerializerSettings Settings = new() { DateParseHandling = DateParseHandling.None };

    /// <summary>How types are written as JSON, as everybody sees it who asks for nothing else.</summary>
    public static IContractResolver Contracts { get; } = new JsonSerializer().ContractResolver;

    /// <summary>Throws when the text holds nothing of this kind.</summary>
    [DynamicDependency(DynamicallyAccessedMemberTypes.PublicMethods | DynamicallyAccessedMemberTypes.PublicConstructors, typeof(Dictionary<string, JToken>))] // For what a newer version has written.
    public static T Read<T>(string text) where T : class =>
        JsonConvert.DeserializeObject<T>(text, Settings) ?? throw new JsonException($"There is no {typeof(T).Name} in the text");

    /// <summary>
    /// Looks at how these types are written, with all that is in them. It is remembered for the life of the program, and
    /// takes so long that nobody should wait for it. Answers all that it has seen.
    /// </summary>
    public static IReadOnlyCollection<Type> Learn(params ReadOnlySpan<Type> types)
    {
        var known = new HashSet<Type>();
        var open = new Queue<Type>();
        foreach (var type in types) open.Enqueue(type);
        while (open.TryDequeue(out var type))
        {
            if (!known.Add(type)) continue;
            switch (Contracts.ResolveContract(type))
            {
                case JsonObjectContract record:
                    foreach (var property in record.Properties)
                        if (property is { Ignored: false, PropertyType: { } part }) open.Enqueue(part);
                    break;
                case JsonArrayContract { CollectionItemType: { } item }: open.Enqueue(item); break;
                case JsonDictionaryContract { DictionaryValueType: { } value }: open.Enqueue(value); break;
            }
        }
        return known;
    }
}
