using System.Reflection;

namespace Varnolo.Online.Realtime;

/// <summary>
/// A record that converts itself to and from a dictionary for the cloud's tree, with short names for its fields.
/// </summary>
public abstract class SelfSerializer
{
    private static readonly FieldNames Names = new(new DefaultFieldInfoProvider(), areShort: true);

    /// <summary>Overrides how certain fields are serialised and parsed. The game itself doesn't need this.</summary>
    public interface SerializationHelper
    {
        bool ShouldHelpSerialize(FieldInfo field, object? value);
        bool ShouldHelpParse(FieldInfo field, object? value);
        object? Serialize(FieldInfo field, object? value);
        object? Parse(FieldInfo field, object? value);
    }

    public static IReadOnlyList<FieldInfo> GetFieldInfos(Type type) => Names.FieldInfoProvider.GetFieldInfos(type);

    /// <returns>Null if the type doesn't serialise itself.</returns>
    public static object? CreateFrom(IReadOnlyDictionary<string, object?>? map, Type type)
    {
        if (!type.IsAssignableTo(typeof(SelfSerializer)) || type.IsAbstract) return null;
        var record = (SelfSerializer)Activator.CreateInstance(type)!;
        if (map != null) record.Parse(map, helpers: []);
        return record;
    }

    public static T? CreateFrom<T>(IReadOnlyDictionary<string, object?>? map) where T : class => CreateFrom(map, typeof(T)) as T;

    /// <summary>Returns the short name of one of this record's fields.</summary>
    public string Field(string fieldName) => Names.GetStoredName(GetType(), fieldName);

    public virtual Dictionary<string, object?> Serialize(IReadOnlyList<SerializationHelper> helpers) =>
        GetFieldInfos(GetType()).Where(ShouldSerialize).ToDictionary(field => Field(field.Name), field => SerializeField(field, helpers));

    /// <summary>Loads the fields from a dictionary. Fields that it doesn't contain stay unchanged.</summary>
    public virtual void Parse(IReadOnlyDictionary<string, object?> map, IReadOnlyList<SerializationHelper> helpers)
    {
        foreach (var field in GetFieldInfos(GetType()).Where(ShouldSerialize))
        {
            if (!map.TryGetValue(Field(field.Name), out var value)) continue;
            var helper = helpers.FirstOrDefault(helper => helper.ShouldHelpParse(field, value));
            field.SetValue(this, helper == null ? ParseValue(field.FieldType, value) : helper.Parse(field, value));
        }
    }

    private object? SerializeField(FieldInfo field, IReadOnlyList<SerializationHelper> helpers)
    {
        var value = field.GetValue(this);
        if (helpers.FirstOrDefault(helper => helper.ShouldHelpSerialize(field, value)) is { } helper) return helper.Serialize(field, value);
        // The helpers only apply to the fields of this record, not to those of nested ones.
        return value is SelfSerializer record ? record.Serialize(helpers: []) : FieldValues.ToStored(field, value);
    }

    private static bool ShouldSerialize(FieldInfo field) => FieldValues.CanStore(field, typeof(SelfSerializer));

    private static object? ParseValue(Type type, object? value) =>
        type.IsAssignableTo(typeof(SelfSerializer)) ? CreateFrom(value as IReadOnlyDictionary<string, object?>, type) : FieldValues.Parse(type, value);
}

/// <summary>An entry in a list of players.</summary>
public abstract class PlayerInfo : SelfSerializer
{
    /// <summary>The position in the list. Like the id, it isn't stored, because the record's path in the tree determines it.</summary>
    public int Index { get; set; }

    public string? Id { get; set; }
}
