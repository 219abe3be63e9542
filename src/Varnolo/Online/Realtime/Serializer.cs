using System.Reflection;

namespace Varnolo.Online.Realtime;

/// <summary>Marks records that a serializer can store.</summary>
internal interface Serializable;

/// <summary>A record that is notified before it is stored.</summary>
internal interface BeforeSerializable
{
    void OnBeforeSerialize();
}

/// <summary>Converts records to dictionaries for the cloud's tree, and back. Nested records become nested dictionaries.</summary>
public class Serializer(FieldNames names)
{
    /// <inheritdoc/>
    public interface SerializationHelper : SelfSerializer.SerializationHelper;

    public FieldNames Names { get; } = names;

    public Dictionary<string, object?> Serialize(object record, IReadOnlyList<SerializationHelper>? helpers = null)
    {
        if (record is BeforeSerializable unprepared) unprepared.OnBeforeSerialize();
        return SerializeFields(record, helpers);
    }

    public object Parse(IReadOnlyDictionary<string, object?> map, Type type, IReadOnlyList<SerializationHelper>? helpers = null)
    {
        var record = Activator.CreateInstance(type)!;
        ParseUnto(record, map, helpers);
        return record;
    }

    /// <summary>Fills a record from a dictionary. Fields that the dictionary doesn't contain stay unchanged.</summary>
    public void ParseUnto(object record, IReadOnlyDictionary<string, object?> map, IReadOnlyList<SerializationHelper>? helpers = null)
    {
        var type = record.GetType();
        foreach (var field in GetFields(type))
            if (map.TryGetValue(Names.GetStoredName(type, field.Name), out var value))
                field.SetValue(record, ParseField(field, value, helpers));
    }

    /// <summary>Serialises a record without notifying it first.</summary>
    internal Dictionary<string, object?> SerializeFields(object record, IReadOnlyList<SerializationHelper>? helpers)
    {
        var type = record.GetType();
        return GetFields(type).ToDictionary(
            field => Names.GetStoredName(type, field.Name),
            field => SerializeField(field, field.GetValue(record), helpers));
    }

    private IEnumerable<FieldInfo> GetFields(Type type) =>
        Names.FieldInfoProvider.GetFieldInfos(type).Where(static field => FieldValues.CanStore(field, typeof(Serializable)));

    private object? SerializeField(FieldInfo field, object? value, IReadOnlyList<SerializationHelper>? helpers)
    {
        if (helpers?.FirstOrDefault(helper => helper.ShouldHelpSerialize(field, value)) is { } helper) return helper.Serialize(field, value);
        return value is Serializable ? Serialize(value) : FieldValues.ToStored(field, value);
    }

    private object? ParseField(FieldInfo field, object? value, IReadOnlyList<SerializationHelper>? helpers)
    {
        var type = field.FieldType;
        if (helpers?.FirstOrDefault(helper => helper.ShouldHelpParse(field, value)) is { } helper) return helper.Parse(field, value);
        if (!type.IsAssignableTo(typeof(Serializable))) return FieldValues.Parse(type, value);
        if (value == null) return null;
        return value is IReadOnlyDictionary<string, object?> map ? Parse(map, type, helpers) : throw FieldValues.CannotConvert(value, type);
    }
}
