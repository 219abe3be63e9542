namespace Varnolo.Avatars.Rig;

public static partial class OvrinaU
{
    /// <summary>An entry of <see cref="DictumFB"/>: a pose at a ratio.</summary>
    public readonly record struct DictumPairFB(float Key, BlendEnd Value);

    /// <summary>
    /// A dictionary from floats (F) to <see cref="BlendEnd"/>s (B): the poses of a blend by ratio. Avatar editors change and save them as a list of pairs. The
    /// game copies that list to a real dictionary, which is faster, and doesn't change it any more.
    /// </summary>
    public sealed class DictumFB
    {
        private readonly List<DictumPairFB> _pairs = [];
        private Dictionary<float, BlendEnd>? _map;

        // Copies of the current keys and values, because blends read them in every frame.
        private readonly List<float> _keys = [];
        private readonly List<BlendEnd> _values = [];

        public DictumFB() { }

        /// <summary>Creates the dictionary from saved pairs, which may contain duplicate keys.</summary>
        public DictumFB(IEnumerable<DictumPairFB> pairs)
        {
            _pairs.AddRange(pairs);
            Update();
        }

        public DictumFB(IEnumerable<(float Ratio, BlendEnd Pose)> poses) : this(poses.Select(static pose => new DictumPairFB(pose.Ratio, pose.Pose))) { }

        /// <summary>Whether all instances use their dictionary: true in the game, false in avatar editors.</summary>
        public static bool Optimize { get; set; }

        public int Count => Map?.Count ?? _pairs.Count;
        public IReadOnlyList<float> Keys => _keys;
        public IReadOnlyList<BlendEnd> Values => _values;

        public BlendEnd this[float key]
        {
            get => Get(key);
            set => Add(key, value);
        }

        // The dictionary in the game, or null in avatar editors, which use the list.
        private Dictionary<float, BlendEnd>? Map => Optimize ? _map ??= BuildMap() : null;

        public BlendEnd Get(float key)
        {
            if (Map is { } map) return map[key];
            var index = FindPair(key);
            return index >= 0 ? _pairs[index].Value : throw new ArgumentOutOfRangeException(nameof(key), "Key is not registered in Dictum");
        }

        /// <summary>Adds a value, or replaces the one with the same key.</summary>
        public void Add(float key, BlendEnd value)
        {
            if (Map is { } map) map[key] = value;
            else
            {
                _pairs.RemoveAll(pair => pair.Key.Equals(key));
                _pairs.Add(new(key, value));
            }
            Update();
        }

        /// <summary>Removes a value. If there is none with this key, avatar editors get an exception, and the game does nothing.</summary>
        public void Remove(float key)
        {
            if (Map is { } map) map.Remove(key);
            else
            {
                var index = FindPair(key);
                if (index < 0) throw new KeyNotFoundException("Key not found");
                _pairs.RemoveAt(index);
            }
            Update();
        }

        public bool ContainsKey(float key) => _keys.Contains(key);

        public bool ContainsValue(BlendEnd value) => _values.Exists(value.IsExactly);

        /// <summary>Updates <see cref="Keys"/> and <see cref="Values"/>.</summary>
        public void Update()
        {
            _keys.Clear();
            _values.Clear();
            if (Map is { } map)
            {
                _keys.AddRange(map.Keys);
                _values.AddRange(map.Values);
                return;
            }
            _keys.AddRange(_pairs.Select(static pair => pair.Key));
            _values.AddRange(_pairs.Select(static pair => pair.Value));
        }

        private int FindPair(float key) => _pairs.FindIndex(pair => pair.Key.Equals(key));

        // If the saved pairs contain a key twice, the last one counts.
        private Dictionary<float, BlendEnd> BuildMap()
        {
            var map = new Dictionary<float, BlendEnd>();
            foreach (var (key, value) in _pairs) map[key] = value;
            return map;
        }
    }
}
