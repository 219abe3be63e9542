using System.Collections;
using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>Holds one value of any supported kind so that it can be written down: nothing, text, numbers, records, lists and things on the stage.</summary>
internal class SerializedItem
{
    [JsonProperty("isNull")] private bool _isNull = true;
    [JsonProperty("serializedString")] private string? _serializedString = "";
    [JsonProperty("serializedSceneObject")] private SceneObject _serializedSceneObject = new();
    [JsonProperty("type")] private SerializedType _type;
    [JsonProperty("isObject")] private bool _isObject;
    [JsonProperty("isArray")] private bool _isArray;
    [JsonProperty("elementType")] private SerializedType _elementType;
    [JsonProperty("elements")] private List<SerializedItem> _elements = [];

    // What stands nowhere on the stage lives only as long as this program.
    private Stageobject? _serializedObject;

    public SerializedItem() { }

    public SerializedItem(object? value) => Set(value);

    /// <summary>Whether things on the stage are kept by their way there, so that they are found again later.</summary>
    public virtual bool SceneSerialization => false;

    public void Set(object? value)
    {
        Clear();
        if (_isNull = value is null or Stageobject { IsDestroyed: true }) return;
        var type = value!.GetType();
        _type = SerializedType.GetSerializedType(type);
        _isObject = value is Stageobject;
        _isArray = type.IsArray || CoreU.IsList(type);
        if (_isObject)
        {
            if (SceneSerialization && SceneObject.IsSceneObject(value)) _serializedSceneObject.Set(value);
            else _serializedObject = (Stageobject)value;
        }
        else if (value is string text) _serializedString = text;
        else if (type.IsPrimitive) _serializedString = Convert.ToString(value, CultureInfo.InvariantCulture);
        else if (_isArray)
        {
            _elementType = SerializedType.GetSerializedType(type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0]);
            foreach (var element in (IEnumerable)value) _elements.Add(SceneSerialization ? new SceneSerializedItem(element) : new SerializedItem(element));
        }
        else if (type.IsValueType || _type.GetUnSerializedType() != null) _serializedString = JsonConvert.SerializeObject(value);
        else throw new ArgumentException($"Cannot create SerializedItem from object {value}");
    }

    /// <summary>The value made anew; nothing when its type or the thing itself is gone.</summary>
    public object? Get()
    {
        if (_isNull || _serializedString == null || _type.GetUnSerializedType() is not { } type) return null;
        if (_isObject)
        {
            if (_serializedObject is { IsDestroyed: true }) _serializedObject = null;
            return _serializedObject ?? _serializedSceneObject.TryGet();
        }
        if (type == typeof(string)) return _serializedString;
        if (type.IsPrimitive) return Convert.ChangeType(_serializedString, type, CultureInfo.InvariantCulture);
        return _isArray ? GetArray(type) : JsonConvert.DeserializeObject(_serializedString, type);
    }

    public T? Get<T>() => (T?)Get();

    /// <summary>What cannot be read as the new type is replaced by a fresh value of it.</summary>
    public void SetType(SerializedType type)
    {
        var value = Get();
        var wanted = type.GetUnSerializedType();
        try
        {
            if (wanted != null) Set(Convert.ChangeType(value, wanted, CultureInfo.InvariantCulture));
        }
        catch (Exception failure) when (failure is InvalidCastException or FormatException or OverflowException)
        {
            Set(Activator.CreateInstance(wanted!));
        }
    }

    private void Clear()
    {
        _serializedString = "";
        _serializedObject = null;
        _serializedSceneObject = new();
        _type = default;
        _elementType = default;
        _isObject = false;
        _isArray = false;
        _elements = [];
    }

    private object? GetArray(Type type)
    {
        if (_elementType.GetUnSerializedType() is not { } elementType) return null;
        IList values = type.IsArray ? Array.CreateInstance(elementType, _elements.Count) : (IList)Activator.CreateInstance(type)!;
        for (var i = 0; i < _elements.Count; i++)
            if (type.IsArray) values[i] = _elements[i].Get();
            else values.Add(_elements[i].Get());
        return values;
    }
}

/// <summary>The same for things on the stage, which it finds again by their way there.</summary>
internal sealed class SceneSerializedItem : SerializedItem
{
    public SceneSerializedItem() { }

    // The base calls the constructor before this class is one, so it sets the value itself.
    public SceneSerializedItem(object? value) => Set(value);

    public override bool SceneSerialization => true;
}
