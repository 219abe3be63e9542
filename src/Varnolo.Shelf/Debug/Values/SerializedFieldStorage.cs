using System.Reflection;
using Newtonsoft.Json;

namespace Varnolo.Debug.Values;

/// <summary>The name and value of a public field.</summary>
internal sealed record SerializedField(string FieldName, SceneSerializedItem Target)
{
    public SerializedField(string fieldName, object? value) : this(fieldName, new SceneSerializedItem(value)) { }
}

// A serialiser that only knows the base class Step reads a Jump back as a plain Step, without the height of the jump. This is how the Jump is preserved:
// 1. Step has a private field "serializedFieldStorage". Before a Jump is serialised, Store writes its type and its public fields there.
// 2. The serialiser writes that field, and later creates a Step that has it again.
// 3. RestoreDerived(step) creates a new Jump from it.

/// <summary>Preserves the derived class of an object when a serialiser only knows its base class.</summary>
internal sealed class SerializedFieldStorage
{
    private const string FieldName = "serializedFieldStorage";
    private const int MaxAncestors = 4;

    /// <summary>The plain object that the serialiser created, if <see cref="RestoreDerived"/> has replaced it. Otherwise null.</summary>
    private object? _replacedObject;

    [JsonProperty("serializedType")] private SerializedType _serializedType;
    [JsonProperty("serializedPairs")] private List<SerializedField> _serializedPairs = [];

    /// <summary>Remembers the object's type and public fields. Must be called before the object is serialised.</summary>
    public void Store(object target)
    {
        _serializedType = SerializedType.GetSerializedTypeOfObject(target);
        _serializedPairs = [.. Fields(target.GetType()).Select(field => new SerializedField(field.Name, field.GetValue(target)))];
    }

    /// <summary>Sets the object's public fields to the stored values.</summary>
    public void Reinstate(object target)
    {
        foreach (var (name, value) in _serializedPairs)
        {
            // Skip fields that no longer exist or have become read-only.
            if (target.GetType().GetField(name) is { IsInitOnly: false } field) field.SetValue(target, value.Get());
        }
    }

    /// <summary>Creates an object of the stored derived type, with the stored fields. If the given object already has that type, returns it instead.</summary>
    /// <param name="baseObject">The object that the serialiser has created.</param>
    public static T RestoreDerived<T>(T baseObject) where T : class
    {
        var storage = GetStorage(baseObject);
        var hasStoredType = SerializedType.GetSerializedTypeOfObject(baseObject) == storage._serializedType;
        if (hasStoredType) return baseObject;
        if (storage._serializedType.GetUnSerializedType() is not { } type || !type.IsAssignableTo(typeof(T)))
            throw new InvalidOperationException($"Inherited Type of {baseObject} is null");
        var replacement = (T)Activator.CreateInstance(type)!;
        storage.Reinstate(replacement);
        // From now on, both objects share the storage. GetReplacedObject finds the plain object there.
        FindStorageField(type).SetValue(replacement, storage);
        storage._replacedObject = baseObject;
        return replacement;
    }

    /// <summary>Returns the plain object that this one has replaced, or this object if it was created in another way.</summary>
    public static T GetReplacedObject<T>(T inherited) where T : class => GetStorage(inherited)._replacedObject as T ?? inherited;

    /// <summary>Creates an object and applies the field values in its storage.</summary>
    public static T Create<T>(Type? type = null) where T : class
    {
        var instance = (T)Activator.CreateInstance(type ?? typeof(T))!;
        GetStorage(instance).Reinstate(instance);
        return instance;
    }

    /// <summary>Finds the storage field in the type itself or in one of the next four base classes.</summary>
    public static FieldInfo FindStorageField(Type type)
    {
        const BindingFlags ownFields = BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var currentType = type;
        for (var ancestors = 0; ancestors <= MaxAncestors && currentType != null; ancestors++)
        {
            var field = currentType.GetField(FieldName, ownFields);
            if (field != null) return field;
            currentType = currentType.BaseType;
        }
        throw new InvalidOperationException($"{type.Name} does not have a private serializable field '{FieldName}', which is required to derive inherited types");
    }

    private static SerializedFieldStorage GetStorage(object owner) =>
        (SerializedFieldStorage)FindStorageField(owner.GetType()).GetValue(owner)!;

    private static IEnumerable<FieldInfo> Fields(Type type) =>
        type.GetFields().Where(static field => !field.IsLiteral && field.FieldType != typeof(SerializedFieldStorage));
}
