using Stagix;

namespace Varnolo.Debug.Essentials;

/// <summary>The name of a scene, for fields of assets.</summary>
internal sealed record SceneField(string SceneName = "")
{
    public static implicit operator string(SceneField scene) => scene.SceneName;
}

/// <summary>A dictionary that can be stored as two lists, for formats that don't support dictionaries.</summary>
/// <typeparam name="TStorage">The type in which values are stored.</typeparam>
internal abstract class SerializableDictionaryBase<TKey, TValue, TStorage> : Dictionary<TKey, TValue> where TKey : notnull
{
    protected SerializableDictionaryBase() { }

    protected SerializableDictionaryBase(IDictionary<TKey, TValue> source) : base(source) { }

    protected abstract TStorage Store(TValue value);
    protected abstract TValue Restore(TStorage stored);

    public void CopyFrom(IDictionary<TKey, TValue> source)
    {
        Clear();
        foreach (var (key, value) in source) this[key] = value;
    }

    /// <summary>Returns the entries as two lists of the same length.</summary>
    public (TKey[] Keys, TStorage[] Values) OnBeforeSerialize() => ([.. Keys], [.. Values.Select(Store)]);

    /// <summary>Restores the entries from the two lists, unless one is missing or their lengths differ.</summary>
    public void OnAfterDeserialize(TKey[]? keys, TStorage[]? values)
    {
        if (keys == null || values == null || keys.Length != values.Length) return;
        Clear();
        for (var i = 0; i < keys.Length; i++) this[keys[i]] = Restore(values[i]);
    }
}

internal class SerializableDictionary<TKey, TValue> : SerializableDictionaryBase<TKey, TValue, TValue> where TKey : notnull
{
    protected override TValue Store(TValue value) => value;
    protected override TValue Restore(TValue stored) => stored;
}

internal sealed class StringStringDictionary : SerializableDictionary<string, string>;

internal sealed class ObjectColorDictionary : SerializableDictionary<Stageobject, Color>;

internal sealed class StringColorArrayDictionary : SerializableDictionary<string, Color[]>;
