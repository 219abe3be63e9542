using System.Reflection;
using Newtonsoft.Json;

namespace Varnolo.Debug.Values;

/// <summary>A public member with its value.</summary>
public sealed record SerializedField(string FieldName, SceneSerializedItem Target)
{
    public SerializedField(string fieldName, object? value) : this(fieldName, new SceneSerializedItem(value)) { }
}

/// <summary>Keeps the public fields of an object, with its type, where only its base is known.</summary>
public sealed class SerializedFieldStorage
{
    [JsonProperty("serializedType")] private SerializedType _serializedType;
    [JsonProperty("serializedPairs")] private List<SerializedField> _serializedPairs = [];

    public void Store(object target)
    {
        _serializedType = SerializedType.GetSerializedTypeOfObject(target);
        _serializedPairs = [.. Fields(target.GetType()).Select(field => new SerializedField(field.Name, field.GetValue(target)))];
    }

    public void Reinstate(object target)
    {
        foreach (var (name, value) in _serializedPairs)
            if (target.GetType().GetField(name) is { IsInitOnly: false } field) field.SetValue(target, value.Get());
    }

    /// <summary>The stored object made anew, or the given one when that is of its type already.</summary>
    public T GetInheritedType<T>(T parent) where T : class
    {
        if (SerializedType.GetSerializedTypeOfObject(parent) == _serializedType) return parent;
        if (_serializedType.GetUnSerializedType() is not { } type || !type.IsAssignableTo(typeof(T))) throw new InvalidOperationException($"Inherited Type of {parent} is null");
        var made = (T)Activator.CreateInstance(type)!;
        Reinstate(made);
        return made;
    }

    private static IEnumerable<FieldInfo> Fields(Type type) =>
        type.GetFields().Where(static field => !field.IsLiteral && field.FieldType != typeof(SerializedFieldStorage));
}
