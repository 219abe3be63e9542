using System.Collections;
using System.Globalization;
using System.Reflection;
using Varnolo.Online.Cloud;

namespace Varnolo.Online.Realtime;

/// <summary>Stores the fields of a record in the cloud's tree under short names. Nested records become nested dictionaries.</summary>
internal sealed class FirebaseSerializer(IFieldInfoProvider fieldInfoProvider, bool optimize) : Serializer
{
    /// <summary>The name of the field that the cloud sets to its current time.</summary>
    internal const string TimeCreated = "timeCreated";

    public IFieldInfoProvider FieldInfoProvider { get; } = fieldInfoProvider;

    /// <summary>Knows the short names of the fields.</summary>
    public Optimize Optimize { get; } = new(fieldInfoProvider, optimize);

    /// <summary>Returns the name under which a field is stored.</summary>
    public string GetStoredName<T>(string field) => Optimize.Field<T>(field);

    public override void ParseUnto(object record, IReadOnlyDictionary<string, object?> map, IReadOnlyList<SerializationHelper> helpers)
    {
        foreach (var (field, shortName) in FindFields(record))
            if (map.TryGetValue(shortName, out var value))
                field.SetValue(record, ParseField(field, value, helpers));
    }

    protected override Dictionary<string, object?> OnSerialize(object record, IReadOnlyList<SerializationHelper> helpers) =>
        FindFields(record).ToDictionary(static entry => entry.ShortName, entry => SerializeField(entry.Field, entry.Field.GetValue(record), helpers));

    private IEnumerable<(FieldInfo Field, string ShortName)> FindFields(object record) =>
        FieldInfoProvider.GetFieldInfos(record.GetType())
            .Where(static field => ShouldSerialize(field, typeof(Serializable)))
            .Select(field => (field, ShortName: Optimize.Field(record.GetType(), field.Name)));

    private object? SerializeField(FieldInfo field, object? value, IReadOnlyList<SerializationHelper> helpers)
    {
        if (helpers.FirstOrDefault(helper => helper.ShouldHelpSerialize(field, value)) is { } helper) return helper.Serialize(field, value);
        // Nested records are stored without helpers.
        if (value is Serializable) return Serialize(value, helpers: []);
        // The cloud replaces this placeholder by its own time, because the player's clock may be wrong.
        if (field.Name == TimeCreated) return ServerTime.Now;
        return field.FieldType.IsEnum ? value!.ToString() : value;
    }

    private object? ParseField(FieldInfo field, object? value, IReadOnlyList<SerializationHelper> helpers)
    {
        var type = field.FieldType;
        if (helpers.FirstOrDefault(helper => helper.ShouldHelpParse(field, value)) is { } helper) return helper.Parse(field, value);
        if (type.IsAssignableTo(typeof(Serializable)))
        {
            if (value == null) return null;
            return value is IReadOnlyDictionary<string, object?> map ? Parse(map, type, helpers) : throw CannotConvert(value, type);
        }
        if (type.IsEnum) return Enum.Parse(type, Convert.ToString(value, CultureInfo.InvariantCulture)!);
        return ParseValue(type, value);
    }

    /// <summary>Parses lists and simple values, but not nested records.</summary>
    internal static object? ParseValue(Type type, object? value) =>
        value is IReadOnlyList<object?> list && (type.IsArray || type.IsGenericType) ? ParseList(type, list) : ChangeType(value, type);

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

    private static InvalidOperationException CannotConvert(object? value, Type type) => new($"Unable to convert {value} to type {type.FullName}");

    /// <param name="recordType">The type of nested records that are stored, in addition to plain values, lists and dictionaries.</param>
    internal static bool ShouldSerialize(FieldInfo field, Type recordType)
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
}
