using System.Collections;
using System.Globalization;
using Newtonsoft.Json.Serialization;
using Varnolo.Core.Files;

namespace Varnolo.Online.Cloud;

/// <summary>
/// Converts the game's records to the values that the cloud stores, and back. Each property becomes a field with the same name, unless a JSON attribute
/// specifies another one.
/// </summary>
public static class CloudValue
{
    /// <summary>Converts a value to null, bool, long, double, string, <see cref="Timestamp"/>, a list or a map.</summary>
    public static object? From(object? value) => value switch
    {
        null or bool or long or double or string or Timestamp or ServerTime => value,
        Enum number => Convert.ToInt64(number, CultureInfo.InvariantCulture),
        float number => (double)number,
        decimal number => (double)number,
        DateTime time => Timestamp.From(time),
        char letter => letter.ToString(),
        IReadOnlyDictionary<string, object?> map => map.ToDictionary(static pair => pair.Key, static pair => From(pair.Value)),
        IDictionary map => map.Keys.Cast<object>().ToDictionary(static key => Convert.ToString(key, CultureInfo.InvariantCulture)!, key => From(map[key])),
        IEnumerable list => list.Cast<object?>().Select(From).ToList(),
        IConvertible number => Convert.ToInt64(number, CultureInfo.InvariantCulture),
        _ => GetContract(value.GetType()).Properties.Where(static property => property is { Readable: true, Ignored: false })
            .ToDictionary(static property => property.PropertyName!, property => From(property.ValueProvider!.GetValue(value))),
    };

    /// <summary>Converts a document's fields, which can be a map or a record.</summary>
    public static IReadOnlyDictionary<string, object?> ToMap(object fields) =>
        From(fields) as IReadOnlyDictionary<string, object?> ?? throw new ArgumentException($"A {fields.GetType().Name} has no fields");

    /// <summary>
    /// Converts the value to a record, list, map or plain value. Properties that are missing in the cloud keep their
    /// initial values. Fields that the record doesn't have are skipped and logged.
    /// </summary>
    public static T To<T>(object? value) => (T)To(value, typeof(T))!;

    private static object? To(object? value, Type type)
    {
        if (value == null)
        {
            var canBeNull = !type.IsValueType || Nullable.GetUnderlyingType(type) != null;
            return canBeNull ? null : Activator.CreateInstance(type);
        }
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsInstanceOfType(value)) return value;
        if (type.IsEnum) return value is string name ? Enum.Parse(type, name) : Enum.ToObject(type, value);
        return (value, JsonText.Contracts.ResolveContract(type)) switch
        {
            (Timestamp time, _) when type == typeof(DateTime) => time.ToDateTime(),
            (IReadOnlyDictionary<string, object?> map, JsonObjectContract contract) => CreateRecord(contract, map),
            (IReadOnlyDictionary<string, object?> map, JsonDictionaryContract contract) => CreateDictionary(contract, map),
            (IReadOnlyList<object?> list, JsonArrayContract { CollectionItemType: { } itemType }) => CreateList(type, itemType, list),
            _ => Convert.ChangeType(value, type, CultureInfo.InvariantCulture),
        };
    }

    private static object CreateRecord(JsonObjectContract contract, IReadOnlyDictionary<string, object?> map)
    {
        var record = contract.DefaultCreator?.Invoke() ?? throw new InvalidCastException($"{contract.UnderlyingType.Name} has no parameterless constructor");
        List<string>? unknownFields = null;
        foreach (var (name, value) in map)
        {
            // Requires the exact name. The contract itself would ignore case.
            if (contract.Properties.TryGetValue(name, out var property) && property is { Writable: true, Ignored: false })
                property.ValueProvider!.SetValue(record, To(value, property.PropertyType!));
            else (unknownFields ??= []).Add(name);
        }
        if (unknownFields != null) Log.Warning($"[CloudValue] {contract.UnderlyingType.Name} has no properties for {string.Join(", ", unknownFields)}");
        return record;
    }

    private static IDictionary CreateDictionary(JsonDictionaryContract contract, IReadOnlyDictionary<string, object?> map)
    {
        var keyType = contract.DictionaryKeyType ?? typeof(string);
        var itemType = contract.DictionaryValueType ?? typeof(object);
        var dictionary = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(keyType, itemType))!;
        foreach (var (name, value) in map) dictionary[To(name, keyType)!] = To(value, itemType);
        return dictionary;
    }

    private static IList CreateList(Type type, Type itemType, IReadOnlyList<object?> list)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(itemType, list.Count);
            for (var i = 0; i < list.Count; i++) array.SetValue(To(list[i], itemType), i);
            return array;
        }
        var result = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(itemType))!;
        foreach (var value in list) result.Add(To(value, itemType));
        return result;
    }

    private static JsonObjectContract GetContract(Type type) =>
        JsonText.Contracts.ResolveContract(type) as JsonObjectContract ?? throw new ArgumentException($"The cloud cannot store a {type.Name}");
}
