using System.Collections;
using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>A serialisable value of any supported type: null, text, numbers, records, lists, and objects on the stage.</summary>
internal class SerializedItem
{
    /// <summary>What an item contains. Each kind has its own fields, and those of the other kinds are empty.</summary>
    private enum Kind
    {
        Null,

        /// <summary>Text, a number or a record.</summary>
        Text,

        /// <summary>An array or a list.</summary>
        List,

        /// <summary>An object of the engine, usually a node or a component on the stage.</summary>
        Object,
    }

    [JsonProperty("type")] private SerializedType _type;

    // The kind is stored as three flags, of which at most one is true. Only Contents uses them.
    [JsonProperty("isNull")] private bool _isNull = true;
    [JsonProperty("isArray")] private bool _isArray;
    [JsonProperty("isObject")] private bool _isObject;

    // For Kind.Text. Records are stored as JSON.
    [JsonProperty("serializedString")] private string? _serializedString = "";

    // For Kind.List.
    [JsonProperty("elementType")] private SerializedType _elementType;
    [JsonProperty("elements")] private List<SerializedItem> _elements = [];

    // For Kind.Object: either a path on the stage, or the object itself, which isn't serialised and only exists until the program ends.
    [JsonProperty("serializedSceneObject")] private SceneObject _serializedSceneObject = new();
    private Stageobject? _objectItself;

    public SerializedItem() { }

    public SerializedItem(object? value) => Set(value);

    /// <summary>Whether objects on the stage are stored by their path, so that they can be found again later.</summary>
    public virtual bool SceneSerialization => false;

    private Kind Contents
    {
        get
        {
            if (_isNull) return Kind.Null;
            if (_isObject) return Kind.Object;
            return _isArray ? Kind.List : Kind.Text;
        }
        set
        {
            _isNull = value == Kind.Null;
            _isObject = value == Kind.Object;
            _isArray = value == Kind.List;
        }
    }

    public void Set(object? value)
    {
        Clear();
        Contents = KindOf(value);
        if (value == null || Contents == Kind.Null) return;
        var type = value.GetType();
        _type = SerializedType.GetSerializedType(type);
        switch (Contents)
        {
            case Kind.Object:
                SetObject((Stageobject)value);
                break;
            case Kind.List:
                SetList((IEnumerable)value, type);
                break;
            default:
                _serializedString = ToText(value, type);
                break;
        }
    }

    private static Kind KindOf(object? value)
    {
        if (value is null or Stageobject { IsDestroyed: true }) return Kind.Null;
        if (value is Stageobject) return Kind.Object;
        var type = value.GetType();
        return type.IsArray || CoreU.IsList(type) ? Kind.List : Kind.Text;
    }

    private void SetObject(Stageobject thing)
    {
        var isStoredByPath = SceneSerialization && SceneObject.IsSceneObject(thing);
        if (isStoredByPath) _serializedSceneObject.Set(thing);
        else _objectItself = thing;
    }

    private void SetList(IEnumerable values, Type type)
    {
        var elementType = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
        _elementType = SerializedType.GetSerializedType(elementType);
        foreach (var element in values) _elements.Add(CreateElement(element));
    }

    /// <summary>Creates an item that stores objects in the same way as this one.</summary>
    private SerializedItem CreateElement(object? value) => SceneSerialization ? new SceneSerializedItem(value) : new SerializedItem(value);

    private string? ToText(object value, Type type)
    {
        if (value is string text) return text;
        if (type.IsPrimitive) return Convert.ToString(value, CultureInfo.InvariantCulture);
        var canBeRestored = _type.GetUnSerializedType() != null;
        if (type.IsValueType || canBeRestored) return JsonConvert.SerializeObject(value);
        throw new ArgumentException($"Cannot create SerializedItem from object {value}");
    }

    /// <summary>Recreates the value. Returns null if its type or the object no longer exists.</summary>
    public object? Get()
    {
        if (_type.GetUnSerializedType() is not { } type) return null;
        return Contents switch
        {
            Kind.Null => null,
            Kind.Object => GetObject(),
            Kind.List => GetList(type),
            _ => FromText(type),
        };
    }

    private void Clear()
    {
        Contents = Kind.Null;
        _type = default;
        _serializedString = "";
        _elementType = default;
        _elements = [];
        _serializedSceneObject = new();
        _objectItself = null;
    }

    private Stageobject? GetObject()
    {
        var isStoredByPath = _objectItself == null;
        if (isStoredByPath) return _serializedSceneObject.TryGet();
        return _objectItself is { IsDestroyed: false } ? _objectItself : null;
    }

    private object? GetList(Type type)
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

    private object? FromText(Type type)
    {
        if (_serializedString == null || type == typeof(string)) return _serializedString;
        return type.IsPrimitive
            ? Convert.ChangeType(_serializedString, type, CultureInfo.InvariantCulture)
            : JsonConvert.DeserializeObject(_serializedString, type);
    }
}

/// <summary>A <see cref="SerializedItem"/> that stores objects on the stage by their path.</summary>
internal sealed class SceneSerializedItem : SerializedItem
{
    public SceneSerializedItem() { }

    public SceneSerializedItem(object? value) => Set(value);

    public override bool SceneSerialization => true;
}
