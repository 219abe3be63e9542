using Newtonsoft.Json;

namespace Varnolo.Core.Containers;

/// <summary>A small dictionary that is stored as two lists, and keeps the order in which keys were added.</summary>
[JsonObject(MemberSerialization.OptIn)]
internal sealed class Dictum<K, V> where K : notnull
{
    [JsonProperty("keys")]
    private readonly List<K> _keys = [];

    [JsonProperty("values")]
    private readonly List<V> _values = [];

    /// <summary>The position of each key. Only used with <see cref="Optimize"/>, and null after each change until the next search.</summary>
    private Dictionary<K, int>? _positions;

    /// <summary>
    /// Whether to search for keys by hash. By default, they're compared one by one, which is faster for a few keys or frequent changes. The setting applies to
    /// all dictionaries with the same K and V.
    /// </summary>
    public static bool Optimize { get; set; }

    public V this[K key]
    {
        get => Get(key);
        set => Add(key, value);
    }

    public int Count => _keys.Count;

    public IReadOnlyList<K> Keys => _keys;

    public IReadOnlyList<V> Values => _values;

    /// <exception cref="IndexOutOfRangeException">The key doesn't exist.</exception>
    public V Get(K key)
    {
        var position = Find(key);
        return position >= 0 ? _values[position] : throw new IndexOutOfRangeException("Key is not registered in Dictum");
    }

    public bool ContainsKey(K key) => Find(key) >= 0;

    public bool ContainsValue(V value) => _values.Contains(value);

    /// <summary>Adds an entry at the end. It replaces the existing entry with the same key, if there is one.</summary>
    public void Add(K key, V value)
    {
        if (ContainsKey(key)) Remove(key);
        _positions = null;
        _keys.Add(key);
        _values.Add(value);
    }

    /// <exception cref="KeyNotFoundException">The key doesn't exist.</exception>
    public void Remove(K key)
    {
        var position = Find(key);
        if (position < 0) throw new KeyNotFoundException("Key not found");
        _positions = null;
        _keys.RemoveAt(position);
        _values.RemoveAt(position);
    }

    private int Find(K key)
    {
        if (!Optimize) return _keys.IndexOf(key);
        _positions ??= BuildPositions();
        return _positions.GetValueOrDefault(key, -1);
    }

    private Dictionary<K, int> BuildPositions()
    {
        var positions = new Dictionary<K, int>();
        // Only stored data can contain a key twice. The last entry then wins, but without Optimize, the first does.
        for (var i = 0; i < _keys.Count; i++) positions[_keys[i]] = i;
        return positions;
    }
}
