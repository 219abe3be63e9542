using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Varnolo.Core.Files;

public static class JsonText
{
    // Strings that look like dates stay strings.
    private static readonly JsonSerializerSettings Settings = new() { DateParseHandling = DateParseHandling.None };

    /// <summary>The shared default contract resolver, used wherever no other one is configured.</summary>
    public static IContractResolver Contracts { get; } = new JsonSerializer().ContractResolver;

    /// <summary>Deserialises a value. Throws if the JSON doesn't contain one of this type.</summary>
    // Trimming would otherwise remove these members, which [JsonExtensionData] properties need.
    [DynamicDependency(DynamicallyAccessedMemberTypes.PublicMethods | DynamicallyAccessedMemberTypes.PublicConstructors, typeof(Dictionary<string, JToken>))]
    public static T Read<T>(string text) where T : class =>
        JsonConvert.DeserializeObject<T>(text, Settings) ?? throw new JsonException($"The JSON does not contain a {typeof(T).Name}");

    /// <summary>
    /// Resolves the JSON contracts of these types and of everything they contain, and returns all types found. The
    /// contracts stay cached for the life of the process. Resolving them is slow, so call this in the background.
    /// </summary>
    public static IReadOnlyCollection<Type> ResolveContracts(params ReadOnlySpan<Type> types)
    {
        var resolved = new HashSet<Type>();
        var pending = new Queue<Type>();
        foreach (var type in types) pending.Enqueue(type);
        while (pending.TryDequeue(out var type))
        {
            if (!resolved.Add(type)) continue;
            switch (Contracts.ResolveContract(type))
            {
                case JsonObjectContract record:
                    foreach (var property in record.Properties)
                        if (property is { Ignored: false, PropertyType: { } part }) pending.Enqueue(part);
                    break;
                case JsonArrayContract { CollectionItemType: { } item }: pending.Enqueue(item); break;
                case JsonDictionaryContract { DictionaryValueType: { } value }: pending.Enqueue(value); break;
            }
        }
        return resolved;
    }
}
