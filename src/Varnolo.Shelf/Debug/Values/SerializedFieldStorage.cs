using System.Reflection;
using Newtonsoft.Json;

namespace Varnolo.Debug.Values;

/// <summary>The name and value of a public field.</summary>
internal sealed record SerializedField(string FieldName, SceneSerializedItem Target)
{
    public SerializedField(string fieldName, object? value) : this(fieldName, new SceneSerializedItem(value)) { }
}

/// <summary>
/// Preserves derived classes when a serialiser only knows their base class. A list of steps is read back as plain <c>Step</c> objects, for example, but the
/// storage in each of them remembers that it was a <c>Jump</c> and how high. <see cref="GetInheritedType"/> turns the step into that jump again. To support
/// this, a base class needs a private field named "serializedFieldStorage".
/// </summary>
internal sealed class SerializedFieldStorage
{
    private const string FieldName = "serializedFieldStorage";
    private const int MaxAncestors = 4;

    /// <summary>The object that the serialiser created, if this storage's owner was created from it.</summary>
    private object? _baseObject;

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

    /// <summary>Creates an object of the stored type, with the stored field values. If the given object already has that type, returns it instead.</summary>
    /// <param name="baseObject">The object as it was loaded, when only its base class was known.</param>
    public static T GetInheritedType<T>(T baseObject) where T : class
    {
        var storage = GetStorage(baseObject);
        if (SerializedType.GetSerializedTypeOfObject(baseObject) == storage._serializedType) return baseObject;
        if (storage._serializedType.GetUnSerializedType() is not { } type || !type.IsAssignableTo(typeof(T)))
            throw new InvalidOperationException($"Inherited Type of {baseObject} is null");
        var instance = (T)Activator.CreateInstance(type)!;
        GetBaseSerializedFieldStorageField(type).SetValue(instance, storage);
        storage.Reinstate(instance);
        storage._baseObject = baseObject;
        return instance;
    }

    /// <summary>Returns the object from which <see cref="GetInheritedType"/> created this one, or this object if it was created in another way.</summary>
    public static T GetBase<T>(T inherited) where T : class => GetStorage(inherited)._baseObject as T ?? inherited;

    /// <summary>Creates an object and applies the field values in its storage.</summary>
    public static T CreateInheritedType<T>(Type? type = null) where T : class
    {
        var instance = (T)Activator.CreateInstance(type ?? typeof(T))!;
        GetStorage(instance).Reinstate(instance);
        return instance;
    }

    /// <summary>Finds the storage field in the type itself or in one of the next four base classes.</summary>
    public static FieldInfo GetBaseSerializedFieldStorageField(Type type)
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
        (SerializedFieldStorage)GetBaseSerializedFieldStorageField(owner.GetType()).GetValue(owner)!;

    private static IEnumerable<FieldInfo> Fields(Type type) =>
        type.GetFields().Where(static field => !field.IsLiteral && field.FieldType != typeof(SerializedFieldStorage));
}
