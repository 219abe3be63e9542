/*
 * Groups values under keys in a dictionary of lists. Additions go through GetOrAddList, which
 * creates a key's list just before its first value arrives, and RemoveFrom drops the key along
 * with its last value. This keeps empty lists out only while callers don't empty a list
 * themselves, since the indexer, Values and the enumerator hand out the stored lists.
 */
using System.Collections;
using Varnolo.Core.Utilities;

namespace Varnolo.Core.Containers;

/// <summary>Lists of values by key. A key exists as long as its list isn't empty.</summary>
public sealed class MultiDictionary<K, V> : IEnumerable<KeyValuePair<K, List<V>>> where K : notnull
{
    private readonly Dictionary<K, List<V>> _dictionary = [];

    /// <summary>The stored list for an existing key, not a copy.</summary>
    public List<V> this[K key] => _dictionary[key];

    public IReadOnlyCollection<K> Keys => _dictionary.Keys;

    public IReadOnlyCollection<List<V>> Values => _dictionary.Values;

    /// <summary>The number of keys.</summary>
    public int Count => _dictionary.Count;

    public bool ContainsKey(K key) => _dictionary.ContainsKey(key);

    public bool ContainsPair(K key, V value) => _dictionary.TryGetValue(key, out var list) && list.Contains(value);

    public void AddTo(K key, V value) => GetOrAddList(key).Add(value);

    public void AddTo(K key, IEnumerable<V> values)
    {
        // An empty sequence creates no key, because the list is made only when a value is added.
        foreach (var value in values) AddTo(key, value);
    }

    public void AddUniqueTo(K key, V value) => GetOrAddList(key).AddUnique(value);

    public void AddRange(MultiDictionary<K, V> other)
    {
        foreach (var (key, list) in other) AddTo(key, list);
    }

    public void Remove(K key) => _dictionary.Remove(key);

    public void RemoveFrom(K key, V value)
    {
        if (!_dictionary.TryGetValue(key, out var list)) return;
        // Removes the first match only: from [a, a] one call leaves [a], and the key stays.
        list.Remove(value);
        if (list.Count == 0) _dictionary.Remove(key);
    }

    public void RemoveFromAll(V value)
    {
        // Loops over a copy of the keys, as RemoveFrom may delete some on the way.
        foreach (var key in _dictionary.Keys.ToArray()) RemoveFrom(key, value);
    }

    public void Clear() => _dictionary.Clear();

    public IEnumerator<KeyValuePair<K, List<V>>> GetEnumerator() => _dictionary.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private List<V> GetOrAddList(K key)
    {
        if (_dictionary.TryGetValue(key, out var list)) return list;
        var added = new List<V>();
        _dictionary.Add(key, added);
        return added;
    }
}
