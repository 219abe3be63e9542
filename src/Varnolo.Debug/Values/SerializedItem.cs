using System.Collections;
using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>A serialisable value of any supported type: null, text, numbers, records, lists, and objects on the stage.</summary>
internal class SerializedItem
{
    [JsonProperty("isNull")] private bool _isNull = true;
    [JsonProperty("type")] private SerializedType _type;

    // Text, numbers and records. Records are stored as JSON.
    [JsonProperty("serializedString")] private string? _serializedString = "";

    // Arrays and lists.
    [JsonProperty("isArray")] private bool _isArray;
    [JsonProperty("elementType")] private SerializedType _elementType;
    [JsonProperty("elements")] private List<SerializedItem> _elements = [];

    // Objects: either a path on the stage, or the object itself, which isn't serialised and only exists until the program ends.
    [JsonProperty("isObject")] private bool _isObject;
    [JsonProperty("serializedSceneObject")] private SceneObject _serializedSceneObject = new();
    private Stageobject? _objectItself;

    public SerializedItem() { }

    public SerializedItem(object? value) => Set(value);

    /// <summary>Whether objects on the stage are stored by their path, so that they can be found again later.</summary>
    public virtual bool SceneSerialization => false;

    public void Set(object? value)
    {
        Clear();
        _isNull = value is null or Stageobject { IsDestroyed: true };
        if (_isNull) return;
        var type = value!.GetType();
        _type = SerializedType.GetSerializedType(type);
        _isObject = value is Stageobject;
        _isArray = type.IsArray || CoreU.IsList(type);
        if (value is Stageobject thing) SetObject(thing);
        else if (value is string text) _serializedString = text;
        else if (type.IsPrimitive) _serializedString = Convert.ToString(value, CultureInfo.InvariantCulture);
        else if (_isArray) SetArray((IEnumerable)value, type);
        else if (type.IsValueType || _type.GetUnSerializedType() != null) _serializedString = JsonConvert.SerializeObject(value);
        else throw new ArgumentException($"Cannot create SerializedItem from object {value}");
    }

    private void SetObject(Stageobject thing)
    {
        if (SceneSerialization && SceneObject.IsSceneObject(thing)) _serializedSceneObject.Set(thing);
        else _objectItself = thing;
    }

    private void SetArray(IEnumerable values, Type type)
    {
        var elementType = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
        _elementType = SerializedType.GetSerializedType(elementType);
        foreach (var element in values) _elements.Add(SceneSerialization ? new SceneSerializedItem(element) : new SerializedItem(element));
    }

    /// <summary>Recreates the value. Returns null if its type or the object no longer exists.</summary>
    public object? Get()
    {
        if (_isNull || _type.GetUnSerializedType() is not { } type) return null;
        if (_isObject) return GetObject();
        if (_isArray) return GetArray(type);
        if (_serializedString == null || type == typeof(string)) return _serializedString;
        return type.IsPrimitive
            ? Convert.ChangeType(_serializedString, type, CultureInfo.InvariantCulture)
            : JsonConvert.DeserializeObject(_serializedString, type);
    }

    public T? Get<T>() => (T?)Get();

    /// <summary>Converts the value to another type. If that fails, it becomes a new instance of that type.</summary>
    public void SetType(SerializedType type)
    {
        var value = Get();
        var targetType = type.GetUnSerializedType();
        try
        {
            if (targetType != null) Set(Convert.ChangeType(value, targetType, CultureInfo.InvariantCulture));
        }
        catch (Exception failure) when (failure is InvalidCastException or FormatException or OverflowException)
        {
            Set(Activator.CreateInstance(targetType!));
        }
    }

    private void Clear()
    {
        _serializedString = "";
        _objectItself = null;
        _serializedSceneObject = new();
        _type = default;
        _elementType = default;
        _isObject = false;
        _isArray = false;
        _elements = [];
    }

    private Stageobject? GetObject()
    {
        var isStoredByPath = _objectItself == null;
        if (isStoredByPath) return _serializedSceneObject.TryGet();
        return _objectItself is { IsDestroyed: false } ? _objectItself : null;
    }

    private object? GetArray(Type type)
    {
        var elementType = _elementType.GetUnSerializedType();
        if (elementType == null) return null;
        if (type.IsArray)
        {
            var array = Array.CreateInstance(elementType, _elements.Count);
            for (var i = 0; i < _elements.Count; i++) array.SetValue(_elements[i].Get(), i);
            return array;
        }
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (var element in _elements) list.Add(element.Get());
        return list;
    }
}

/// <summary>A <see cref="SerializedItem"/> that stores objects on the stage by their path.</summary>
internal sealed class SceneSerializedItem : SerializedItem
{
    public SceneSerializedItem() { }

    public SceneSerializedItem(object? value) => Set(value);

    public override bool SceneSerialization => true;
}
