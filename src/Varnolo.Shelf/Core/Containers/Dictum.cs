using Newtonsoft.Json;

namespace Varnolo.Core.Containers;

/// <summary>
/// A small dictionary that is stored as plain lists and keeps its order. Setting an existing key moves it to the end.
/// Stored data can contain duplicate keys.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
internal sealed class Dictum<K, V> where K : notnull
{
    [JsonProperty("keys")]
    private readonly List<K> _keys = [];

    [JsonProperty("values")]
    private readonly List<V> _values = [];

    /// <summary>The position of each key, or null after a change and as long as <see cref="Optimize"/> is off.</summary>
    private Dictionary<K, int>? _positions;

    /// <summary>
    /// Whether all dictionaries of this type find keys by hash instead of scanning their lists. Set it before any are used, if they are large. It only changes
    /// results for duplicate keys: a hash finds the last entry, a scan the first.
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

    public V Get(K key)
    {
        var position = Find(key);
        return position >= 0 ? _values[position] : throw new IndexOutOfRangeException("Key is not registered in Dictum");
    }

    public bool ContainsKey(K key) => Find(key) >= 0;

    public bool ContainsValue(V value) => _values.Contains(value);

    public void Add(K key, V value)
    {
        if (ContainsKey(key)) Remove(key);
        _positions = null;
        _keys.Add(key);
        _values.Add(value);
    }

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
        for (var i = 0; i < _keys.Count; i++) positions[_keys[i]] = i;
        return positions;
    }
}
