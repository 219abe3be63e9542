using System.Collections;
using System.Globalization;
using System.Reflection;
using Varnolo.Online.Cloud;

namespace Varnolo.Online.Realtime;

/// <summary>
/// Converts the values of a record's fields to values that the cloud's tree can store, and back. The serialisers convert nested records themselves.
/// </summary>
internal static class FieldValues
{
    /// <summary>The name of the field that the cloud sets to its current time.</summary>
    private const string TimeCreated = "timeCreated";

    /// <param name="recordType">The type of nested records that can be stored, in addition to plain values, lists and dictionaries.</param>
    public static bool CanStore(FieldInfo field, Type recordType)
    {
        // Private fields, and those that the compiler creates for properties, have underscores in their names.
        if (field.Name.Contains('_')) return false;
        var type = field.FieldType;
        if (type.IsArray) return IsPlain(type.GetElementType()!);
        return IsPlain(type) || type.IsEnum || IsCollection(type) || type.IsAssignableTo(recordType);

        static bool IsPlain(Type type) => type.IsPrimitive || type == typeof(string);

        static bool IsCollection(Type type)
        {
            if (!type.IsGenericType) return false;
            var definition = type.GetGenericTypeDefinition();
            return definition == typeof(List<>) || definition == typeof(Dictionary<,>);
        }
    }

    public static object? ToStored(FieldInfo field, object? value)
    {
        // The cloud replaces this placeholder by its own time, because the player's clock may be wrong.
        if (field.Name == TimeCreated) return ServerTime.Now;
        return field.FieldType.IsEnum ? value!.ToString() : value;
    }

    /// <summary>Converts a stored value to the type of its field.</summary>
    public static object? Parse(Type type, object? value)
    {
        if (type.IsEnum) return Enum.Parse(type, Convert.ToString(value, CultureInfo.InvariantCulture)!);
        if (value is IReadOnlyList<object?> list && (type.IsArray || type.IsGenericType)) return ParseList(type, list);
        return ChangeType(value, type);
    }

    public static InvalidOperationException CannotConvert(object? value, Type type) => new($"Unable to convert {value} to type {type.FullName}");

    private static IList ParseList(Type type, IReadOnlyList<object?> values)
    {
        var itemType = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(itemType))!;
        foreach (var value in values) list.Add(ChangeType(value, itemType));
        if (!type.IsArray) return list;
        var array = Array.CreateInstance(itemType, list.Count);
        list.CopyTo(array, 0);
        return array;
    }

    private static object? ChangeType(object? value, Type type)
    {
        var isValidNull = value == null && !type.IsValueType;
        if (isValidNull || type.IsInstanceOfType(value)) return value;
        try
        {
            return Convert.ChangeType(value, type, CultureInfo.InvariantCulture) ?? throw CannotConvert(value, type);
        }
        catch (Exception exception) when (exception is InvalidCastException or FormatException or OverflowException)
        {
            throw CannotConvert(value, type);
        }
    }
}
