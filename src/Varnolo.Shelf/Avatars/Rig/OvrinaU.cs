using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>Helper functions for avatar editors, and the dictionary in which they store the poses of a blend.</summary>
public static class OvrinaU
{
    /// <summary>Returns the nearest component of a type on the component's own node or above it.</summary>
    public static T? GetComponentInParents<T>(Stagelet component) where T : class => component.Node.GetAbove<T>();

    /// <summary>Returns all components of a type on the node and above it, nearest first.</summary>
    public static List<T> GetComponentsInParents<T>(Stagenode node) where T : class => node.GetComponentsInParents<T>();

    /// <inheritdoc cref="GetComponentsInParents{T}(Stagenode)"/>
    /// <param name="upto">The search stops before this component's node.</param>
    public static List<T> GetComponentsInParents<T>(Stagelet component, Stagelet? upto = null) where T : class => component.GetComponentsInParents<T>(upto);

    public static List<Stagenode> GetChildren(Stagenode parent) => [.. parent.Children];

    public static Vector3 Divide(Vector3 a, Vector3 b) => a / b;

    public static T[] CastArray<T>(Array objects) => [.. objects.Cast<T>()];

    /// <summary>Does nothing. Nodes needn't be put into a wrapper (a "house") before they're attached.</summary>
    public static void House<T>(Stagenode node) { }

    /// <summary>A pose at a ratio.</summary>
    public readonly record struct DictumPairFB(float Key, BlendEnd Value);

    /// <summary>
    /// The <see cref="Blend.Poses"/> of a blend that an editor changes: a dictionary from floats (F), their ratios, to <see cref="BlendEnd"/>s (B). Editors
    /// change and save the original pairs. After <see cref="Optimize"/>, a copy is used.
    /// </summary>
    public sealed class DictumFB(params IEnumerable<DictumPairFB> savedPairs) : IReadOnlyList<(float Ratio, BlendEnd Pose)>
    {
        private readonly List<DictumPairFB> _savedPairs = [.. savedPairs];
        private List<DictumPairFB>? _copiedPairs;

        public DictumFB(IEnumerable<(float Ratio, BlendEnd Pose)> poses) : this(poses.Select(static pose => new DictumPairFB(pose.Ratio, pose.Pose))) { }

        /// <summary>Whether all instances use their copy. False while avatars are edited.</summary>
        public static bool Optimize { get; set; }

        public int Count => Pairs.Count;
        public IReadOnlyList<float> Keys => Pairs.ConvertAll(static pair => pair.Key);
        public IReadOnlyList<BlendEnd> Values => Pairs.ConvertAll(static pair => pair.Value);

        public BlendEnd this[float key]
        {
            get => Get(key);
            set => Add(key, value);
        }

        private List<DictumPairFB> Pairs => Optimize ? _copiedPairs ??= CopyPairs() : _savedPairs;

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

        /// <summary>Removes a value. If there is none with this key, avatar editors get an exception. With <see cref="Optimize"/>, nothing happens.</summary>
        public void Remove(float key)
        {
            var index = FindIndex(key);
            if (index >= 0) Pairs.RemoveAt(index);
            else if (!Optimize) throw new KeyNotFoundException("Key not found");
        }

        public bool ContainsKey(float key) => FindIndex(key) >= 0;

        public bool ContainsValue(BlendEnd value) =>
            Pairs.Exists(pair => pair.Value.Location == value.Location && pair.Value.Rotation == value.Rotation && pair.Value.Scale == value.Scale);

        // The blend reads the poses by their position in the list.

        (float Ratio, BlendEnd Pose) IReadOnlyList<(float Ratio, BlendEnd Pose)>.this[int index] => (Pairs[index].Key, Pairs[index].Value);

        IEnumerator<(float Ratio, BlendEnd Pose)> IEnumerable<(float Ratio, BlendEnd Pose)>.GetEnumerator() =>
            Pairs.Select(static pair => (pair.Key, pair.Value)).GetEnumerator();

        IEnumerator IEnumerable.GetEnumerator() => ((IEnumerable<(float Ratio, BlendEnd Pose)>)this).GetEnumerator();

        private int FindIndex(float key) => Pairs.FindIndex(pair => pair.Key.Equals(key));

        /// <summary>Copies the saved pairs. If they contain a key twice, the last one counts.</summary>
        private List<DictumPairFB> CopyPairs() => [.. _savedPairs.GroupBy(static pair => pair.Key).Select(static pairs => pairs.Last())];
    }
}
