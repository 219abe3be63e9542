using System.Numerics;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Helper functions for the rig, and the dictionary in which blends store their poses.</summary>
public static class OvrinaU
{
    public static T? GetComponentInParents<T>(Stagelet component) where T : class => component.Node.GetAbove<T>();

    public static List<T> GetComponentsInParents<T>(Stagenode node) where T : class => GetComponentsInParents<T>(node, null);

    public static List<T> GetComponentsInParents<T>(Stagelet component) where T : class => GetComponentsInParents<T>(component.Node, null);

    /// <param name="upto">The search stops before this component's node.</param>
    public static List<T> GetComponentsInParents<T>(Stagelet component, Stagelet upto) where T : class => GetComponentsInParents<T>(component.Node, upto.Node);

    public static List<Stagenode> GetChildren(Stagenode parent) => [.. parent.Children];

    public static Vector3 Divide(Vector3 a, Vector3 b) => a / b;

    public static T[] CastArray<T>(Array objects) => [.. objects.Cast<T>()];

    public static void House<T>(Stagenode node) { }

    private static List<T> GetComponentsInParents<T>(Stagenode node, Stagenode? end) where T : class
    {
        List<T> found = [];
        for (var ancestor = node; ancestor != null && ancestor != end; ancestor = ancestor.Parent) found.AddRange(ancestor.GetAll<T>());
        return found;
    }

    public readonly record struct DictumPairFB(float Key, BlendEnd Value);

    /// <summary>Maps blend ratios to poses. They're stored as a list for editing, and as a dictionary during the game.</summary>
    public sealed class DictumFB
    {
        private readonly List<DictumPairFB> _pairs = [];
        private readonly List<float> _keys = [];
        private readonly List<BlendEnd> _values = [];
        private Dictionary<float, BlendEnd>? _map;

        public DictumFB() { }

        /// <summary>Creates the dictionary from saved pairs, which may contain duplicate keys.</summary>
        public DictumFB(IEnumerable<DictumPairFB> pairs)
        {
            _pairs.AddRange(pairs);
            Update();
        }

        /// <summary>Whether all instances use dictionaries instead of lists.</summary>
        public static bool Optimize { get; set; }

        public int Count => Map?.Count ?? _pairs.Count;
        public IReadOnlyList<float> Keys => _keys;
        public IReadOnlyList<BlendEnd> Values => _values;

        public BlendEnd this[float key]
        {
            get => Get(key);
            set => Add(key, value);
        }

        // Created from the list on first use. Later changes only affect the dictionary.
        private Dictionary<float, BlendEnd>? Map
        {
            get
            {
                if (!Optimize) return null;
                if (_map != null) return _map;
                _map = [];
                foreach (var (key, value) in _pairs) _map[key] = value;
                return _map;
            }
        }

        public BlendEnd Get(float key)
        {
            if (Map is { } map) return map[key];
            var index = _pairs.FindIndex(pair => pair.Key.Equals(key));
            return index >= 0 ? _pairs[index].Value : throw new ArgumentOutOfRangeException(nameof(key), "Key is not registered in Dictum");
        }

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

        public void Remove(float key)
        {
            if (Map is { } map) map.Remove(key);
            else if (_pairs.FindIndex(pair => pair.Key.Equals(key)) is >= 0 and var index) _pairs.RemoveAt(index);
            else throw new KeyNotFoundException("Key not found");
            Update();
        }

        public bool ContainsKey(float key) => _keys.Contains(key);

        public bool ContainsValue(BlendEnd value) => _values.Exists(value.HasSameParts);

        public void Update()
        {
            _keys.Clear();
            _values.Clear();
            foreach (var (key, value) in Map?.Select(static pair => new DictumPairFB(pair.Key, pair.Value)) ?? _pairs)
            {
                _keys.Add(key);
                _values.Add(value);
            }
        }
    }
}
