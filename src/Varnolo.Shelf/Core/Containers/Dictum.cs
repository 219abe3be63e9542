using Newtonsoft.Json;

namespace Varnolo.Core.Containers;

/// <summary>
/// A small dictionary that is stored as plain lists and keeps its order: a key that is written again moves to the
/// end. Stored content may hold a key twice.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
internal sealed class Dictum<K, V> where K : notnull
{
    [JsonProperty("keys")]
    private readonly List<K> _keys = [];

    [JsonProperty("values")]
    private readonly List<V> _values = [];

    private Dictionary<K, int>? _positions;

    /// <summary>Looks keys up by their hash in place of a scan, in all dictionaries of this type. Of a repeated key it finds the last, a scan the first.</summary>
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
        if (_positions == null)
        {
            _positions = [];
            for (var i = 0; i < _keys.Count; i++) _positions[_keys[i]] = i;
        }
        return _positions.GetValueOrDefault(key, -1);
    }
}
