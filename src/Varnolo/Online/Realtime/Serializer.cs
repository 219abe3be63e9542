using System.Reflection;

namespace Varnolo.Online.Realtime;

/// <summary>Marks records that a serializer can store.</summary>
internal interface Serializable;

/// <summary>A record that is notified before it is stored.</summary>
internal interface BeforeSerializable
{
    void OnBeforeSerialize();
}

/// <summary>Converts records to dictionaries for the cloud's tree, and back.</summary>
public abstract class Serializer
{
    /// <summary>Overrides how certain fields are serialised and parsed.</summary>
    public interface SerializationHelper
    {
        bool ShouldHelpSerialize(FieldInfo field, object? value);
        bool ShouldHelpParse(FieldInfo field, object? value);
        object? Serialize(FieldInfo field, object? value);
        object? Parse(FieldInfo field, object? value);
    }

    public Dictionary<string, object?> Serialize(object record) => Serialize(record, helpers: []);

    public Dictionary<string, object?> Serialize(object record, IReadOnlyList<SerializationHelper> helpers)
    {
        if (record is BeforeSerializable unprepared) unprepared.OnBeforeSerialize();
        return OnSerialize(record, helpers);
    }

    /// <typeparam name="T">The type of the returned dictionary, for callers that only know one of its interfaces.</typeparam>
    public T Serialize<T>(object record, IReadOnlyList<SerializationHelper> helpers)
    {
        object dictionary = Serialize(record, helpers);
        return (T)dictionary;
    }

    public virtual object Parse(IReadOnlyDictionary<string, object?> map, Type type, IReadOnlyList<SerializationHelper> helpers)
    {
        var record = Activator.CreateInstance(type)!;
        ParseUnto(record, map, helpers);
        return record;
    }

    public T Parse<T>(IReadOnlyDictionary<string, object?> map, IReadOnlyList<SerializationHelper> helpers) => (T)Parse(map, typeof(T), helpers);

    public T Parse<T>(IReadOnlyDictionary<string, object?> map) => Parse<T>(map, helpers: []);

    /// <inheritdoc cref="ParseUnto(object, IReadOnlyDictionary{string, object?}, IReadOnlyList{SerializationHelper})"/>
    public void ParseUnto(object record, IReadOnlyDictionary<string, object?> map) => ParseUnto(record, map, helpers: []);

    /// <summary>Fills a record from a dictionary. Fields that the dictionary doesn't contain stay unchanged.</summary>
    public abstract void ParseUnto(object record, IReadOnlyDictionary<string, object?> map, IReadOnlyList<SerializationHelper> helpers);

    protected abstract Dictionary<string, object?> OnSerialize(object record, IReadOnlyList<SerializationHelper> helpers);
}
