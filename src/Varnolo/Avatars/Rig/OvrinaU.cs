namespace Varnolo.Avatars.Rig;

/// <summary>Contains the dictionary that stores poses. Avatar editors also find helper functions here.</summary>
public static class OvrinaU
{
    /// <summary>A pose at a ratio.</summary>
    public readonly record struct DictumPairFB(float Key, BlendEnd Value);

    /// <summary>
    /// The poses of a blend: a dictionary from floats (F), their ratios, to <see cref="BlendEnd"/>s (B). Avatar editors change and save the original pairs. The
    /// game uses a copy.
    /// </summary>
    public sealed class DictumFB(params IEnumerable<DictumPairFB> savedPairs)
    {
        private readonly List<DictumPairFB> _savedPairs = [.. savedPairs];
        private List<DictumPairFB>? _copiedPairs;

        public DictumFB(IEnumerable<(float Ratio, BlendEnd Pose)> poses) : this(poses.Select(static pose => new DictumPairFB(pose.Ratio, pose.Pose))) { }

        /// <summary>Whether all instances use their copy: true in the game, false in avatar editors.</summary>
        public static bool Optimize { get; set; }

        public int Count => Pairs.Count;
        public IReadOnlyList<float> Keys => Pairs.ConvertAll(static pair => pair.Key);
        public IReadOnlyList<BlendEnd> Values => Pairs.ConvertAll(static pair => pair.Value);

        public BlendEnd this[float key]
        {
            get => Get(key);
            set => Add(key, value);
        }

        internal List<DictumPairFB> Pairs => Optimize ? _copiedPairs ??= CopyPairs() : _savedPairs;

        public BlendEnd Get(float key)
        {
            var index = FindIndex(key);
            if (index >= 0) return Pairs[index].Value;
            if (Optimize) throw new KeyNotFoundException($"The given key '{key}' was not present in the dictionary.");
            throw new ArgumentOutOfRangeException(nameof(key), "Key is not registered in Dictum");
        }

        /// <summary>Adds a value, or replaces the one with the same key.</summary>
        public void Add(float key, BlendEnd value)
        {
            Pairs.RemoveAll(pair => pair.Key.Equals(key));
            Pairs.Add(new DictumPairFB(key, value));
        }

        /// <summary>Removes a value. If there is none with this key, avatar editors get an exception, and the game does nothing.</summary>
        public void Remove(float key)
        {
            var index = FindIndex(key);
            if (index >= 0) Pairs.RemoveAt(index);
            else if (!Optimize) throw new KeyNotFoundException("Key not found");
        }

        public bool ContainsKey(float key) => FindIndex(key) >= 0;

        public bool ContainsValue(BlendEnd value) => Pairs.Exists(pair => value.IsExactly(pair.Value));

        private int FindIndex(float key) => Pairs.FindIndex(pair => pair.Key.Equals(key));

        /// <summary>Copies the saved pairs. If they contain a key twice, the last one counts.</summary>
        private List<DictumPairFB> CopyPairs() => [.. _savedPairs.GroupBy(static pair => pair.Key).Select(static pairs => pairs.Last())];
    }
}
