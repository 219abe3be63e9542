using System.Reflection;

namespace Varnolo.Online.Realtime;

/// <summary>A serializer whose short names can be turned off, and translated back to the full names.</summary>
internal sealed class FirebaseSerializer(IFieldInfoProvider fieldInfoProvider, bool optimize) : Serializer(new Optimize(fieldInfoProvider, optimize))
{
    public IFieldInfoProvider FieldInfoProvider => Names.FieldInfoProvider;

    public Optimize Optimize => (Optimize)Names;

    /// <summary>Whether the field is stored.</summary>
    public static bool ShouldSerialize(FieldInfo field) => FieldValues.CanStore(field, typeof(Serializable));

    /// <typeparam name="T">The type of the returned dictionary, for callers that only know one of its interfaces.</typeparam>
    public T Serialize<T>(object record, IReadOnlyList<SerializationHelper> helpers)
    {
        object dictionary = Serialize(record, helpers);
        return (T)dictionary;
    }

    public T Parse<T>(IReadOnlyDictionary<string, object?> map, IReadOnlyList<SerializationHelper> helpers) => (T)Parse(map, typeof(T), helpers);
}

internal static class SerializerExtensions
{
    extension(Serializer serializer)
    {
        /// <summary>Serialises a record without notifying it first.</summary>
        public Dictionary<string, object?> OnSerialize(object record, IReadOnlyList<Serializer.SerializationHelper> helpers) =>
            serializer.SerializeFields(record, helpers);
    }
}
