namespace Varnolo.Core.Containers;

public readonly record struct Pair<K, V>(K Key, V Value);

/// <summary>Members that treat the values of all keys as a single list.</summary>
internal static class MultiDictionaryExtensions
{
    extension<K, V>(MultiDictionary<K, V> dictionary) where K : notnull
    {
        public List<V> AllValues => [.. dictionary.Values.SelectMany(static list => list)];

        public int PairCount => dictionary.Values.Sum(static list => list.Count);

        /// <summary>Returns the pair at an index, counting through all lists in turn, or an empty pair if the index is too high.</summary>
        public Pair<K, V> GetPairAt(int index)
        {
            foreach (var (key, list) in dictionary)
            {
                if (index < list.Count) return new(key, list[index]);
                index -= list.Count;
            }
            return default;
        }

        /// <summary>Removes the value at an index in the list of a key. Does nothing if the key doesn't exist.</summary>
        public void RemoveFromAt(K key, int index)
        {
            if (!dictionary.ContainsKey(key)) return;
            var list = dictionary[key];
            list.RemoveAt(index);
            if (list.Count == 0) dictionary.Remove(key);
        }
    }
}
