using System.Collections;
using System.Globalization;
using Newtonsoft.Json.Serialization;
using Varnolo.Core.Files;

namespace Varnolo.Online.Cloud;

/// <summary>
/// Converts the game's records to the values that the cloud stores, and back. Each property becomes a field of the same
/// name, unless the attribute that also applies to JSON sets another one.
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
        if (value == null) return type.IsValueType && Nullable.GetUnderlyingType(type) == null ? Activator.CreateInstance(type) : null;
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsInstanceOfType(value)) return value;
        if (type.IsEnum) return value is string name ? Enum.Parse(type, name) : Enum.ToObject(type, value);
        return (value, JsonText.Contracts.ResolveContract(type)) switch
        {
            (Timestamp time, _) when type == typeof(DateTime) => time.ToDateTime(),
            (IReadOnlyDictionary<string, object?> map, JsonObjectContract contract) => Fill(contract, map),
            (IReadOnlyDictionary<string, object?> map, JsonDictionaryContract contract) => Fill(contract, map),
            (IReadOnlyList<object?> list, JsonArrayContract { CollectionItemType: { } item }) => Fill(type, item, list),
            _ => Convert.ChangeType(value, type, CultureInfo.InvariantCulture),
        };
    }

    private static object Fill(JsonObjectContract contract, IReadOnlyDictionary<string, object?> map)
    {
        var record = contract.DefaultCreator?.Invoke() ?? throw new InvalidCastException($"{contract.UnderlyingType.Name} has no constructor without parameters");
        List<string>? unknown = null;
        foreach (var (name, value) in map)
        {
            // Requires the exact name. The contract itself would ignore case.
            if (contract.Properties.TryGetValue(name, out var property) && property is { Writable: true, Ignored: false })
                property.ValueProvider!.SetValue(record, To(value, property.PropertyType!));
            else (unknown ??= []).Add(name);
        }
        if (unknown != null) Log.Warning($"[CloudValue] {contract.UnderlyingType.Name} has no properties for {string.Join(", ", unknown)}");
        return record;
    }

    private static IDictionary Fill(JsonDictionaryContract contract, IReadOnlyDictionary<string, object?> map)
    {
        var key = contract.DictionaryKeyType ?? typeof(string);
        var item = contract.DictionaryValueType ?? typeof(object);
        var filled = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(key, item))!;
        foreach (var (name, value) in map) filled[To(name, key)!] = To(value, item);
        return filled;
    }

    private static IList Fill(Type type, Type item, IReadOnlyList<object?> list)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(item, list.Count);
            for (var i = 0; i < list.Count; i++) array.SetValue(To(list[i], item), i);
            return array;
        }
        var filled = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(item))!;
        foreach (var value in list) filled.Add(To(value, item));
        return filled;
    }

    private static JsonObjectContract GetContract(Type type) =>
        JsonText.Contracts.ResolveContract(type) as JsonObjectContract ?? throw new ArgumentException($"The cloud cannot store a {type.Name}");
}
