using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Core.Containers;

/// <summary>The non-generic base class of all dictionaries that are data assets.</summary>
public abstract class ScriptableDictionaryBase : Stageasset;

/// <summary>
/// A dictionary that is a data asset, stored as a list of keys and a list of values. Look-ups scan the list, so it's
/// meant for small data.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
public class ScriptableDictionary<TKey, TValue> : ScriptableDictionaryBase, IDictionary<TKey, TValue>, IReadOnlyDictionary<TKey, TValue> where TKey : notnull
{
    [JsonProperty("keys", NullValueHandling = NullValueHandling.Ignore)]
    private readonly List<TKey> _keys = [];

    [JsonProperty("values", NullValueHandling = NullValueHandling.Ignore)]
    private readonly List<TValue> _values = [];

    /// <summary>Gets or replaces the value of an existing key. Unlike other dictionaries, throws for a new key: use <see cref="Add(TKey, TValue)"/>.</summary>
    public TValue this[TKey key]
    {
        get => _values[_keys.IndexOf(key)];
        set => _values[_keys.IndexOf(key)] = value;
    }

    public ICollection<TKey> Keys => _keys;

    public ICollection<TValue> Values => _values;

    public int Count => _keys.Count;

    public bool IsReadOnly => false;

    IEnumerable<TKey> IReadOnlyDictionary<TKey, TValue>.Keys => _keys;

    IEnumerable<TValue> IReadOnlyDictionary<TKey, TValue>.Values => _values;

    public void Add(TKey key, TValue value)
    {
        if (key == null) throw new ArgumentNullException(nameof(key), "Cannot add null key.");
        if (ContainsKey(key)) throw new ArgumentException("Key already exist in this dictionary");
        _keys.Add(key);
        _values.Add(value);
    }

    public void Add(KeyValuePair<TKey, TValue> item) => Add(item.Key, item.Value);

    public bool ContainsKey(TKey key) => _keys.Contains(key);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        var position = _keys.IndexOf(key);
        value = position < 0 ? default : _values[position];
        return position >= 0;
    }

    public bool Remove(TKey key)
    {
        var position = _keys.IndexOf(key);
        if (position < 0) return false;
        _keys.RemoveAt(position);
        _values.RemoveAt(position);
        return true;
    }

    /// <summary>Removes the pair's key, even if its value is different.</summary>
    public bool Remove(KeyValuePair<TKey, TValue> item) => Remove(item.Key);

    public bool Contains(KeyValuePair<TKey, TValue> item) =>
        TryGetValue(item.Key, out var value) && EqualityComparer<TValue>.Default.Equals(value, item.Value);

    public void Clear()
    {
        _keys.Clear();
        _values.Clear();
    }

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int startIndex)
    {
        ArgumentNullException.ThrowIfNull(array);
        ArgumentOutOfRangeException.ThrowIfNegative(startIndex);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(startIndex, array.Length);
        if (array.Length - startIndex < Count) throw new ArgumentException("Cannot perform operation because startIndex is too small.");
        foreach (var pair in this) array[startIndex++] = pair;
    }

    /// <summary>Iterates over a copy, so the dictionary can be changed during the loop.</summary>
    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() =>
        _keys.Zip(_values, KeyValuePair.Create).ToList().GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    // Makes the list of values as long as the list of keys. Stored lists are written by hand and may differ in length.
    [OnDeserialized]
    private void Repair(StreamingContext context) => _values.SetLength(_keys.Count, default(TValue)!);
}

/// <summary>Settings stored as strings.</summary>
public sealed class StringDataSet : ScriptableDictionary<string, string>;
