using Varnolo.Core.Containers;

namespace Varnolo.Core.Utilities;

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    /// <summary>
    /// Adds the item. If the list already contains one with the same key, adds a combination of both instead, and keeps the existing one. So despite the name,
    /// several items can have the same key.
    /// </summary>
    /// <param name="combine">Creates the item to add from the existing and the new one.</param>
    public static void AddUnique<T, V>(this ICollection<T> list, T item, Func<T, V> getKey, Func<T, T, T> combine)
    {
        var key = getKey(item);
        foreach (var existing in list)
        {
            if (!EqualityComparer<V>.Default.Equals(getKey(existing), key)) continue;
            list.Add(combine(existing, item));
            return;
        }
        list.Add(item);
    }

    /// <summary>Adds or removes the element, depending on whether the list should contain it.</summary>
    public static void SetContains<T>(this ICollection<T> list, T element, bool contains)
    {
        if (contains) list.AddUnique(element);
        else list.Remove(element);
    }

    public static T LastElement<T>(this IReadOnlyList<T> list) => list[list.Count - 1];

    public static bool IsFirstElement<T>(this IReadOnlyList<T> list, T element) =>
        list.Count > 0 && EqualityComparer<T>.Default.Equals(list[0], element);

    public static bool IsLastElement<T>(this IReadOnlyList<T> list, T element) =>
        list.Count > 0 && EqualityComparer<T>.Default.Equals(list.LastElement(), element);

    /// <summary>
    /// Returns the element after the given one, or the first element if the list doesn't contain the given one. With <paramref name="cycle"/>, the first
    /// element follows the last.
    /// </summary>
    public static T GetElementAfter<T>(this IList<T> list, T element, bool cycle = false) => list.Neighbour(element, 1, cycle);

    /// <summary>
    /// Returns the element before the given one, which the list must contain. With <paramref name="cycle"/>, the last element precedes the first.
    /// </summary>
    public static T GetElementBefore<T>(this IList<T> list, T element, bool cycle = false) => list.Neighbour(element, -1, cycle);

    private static T Neighbour<T>(this IList<T> list, T element, int step, bool cycle)
    {
        // The index of a missing element is −1, so the first element comes after it.
        var position = list.IndexOf(element) + step;
        return list[cycle ? position.Cycle(list.Count) : position];
    }

    /// <summary>Adjusts a list of indices after one index was removed: higher ones decrease by 1, and the removed one becomes −1.</summary>
    public static void ReduceIndexes(this IList<int> list, int index)
    {
        for (var i = 0; i < list.Count; i++)
        {
            if (list[i] == index) list[i] = -1;
            else if (list[i] > index) list[i]--;
        }
    }

    /// <summary>Like <see cref="SetLength{T}(List{T}, int, Func{int, T})"/>, but doesn't change the source.</summary>
    public static IEnumerable<T> OfLength<T>(this IEnumerable<T> enumerable, int length, Func<int, T> defaultElement)
    {
        var list = enumerable.ToList();
        if (list.Count == length) return enumerable;
        list.SetLength(length, defaultElement);
        return list;
    }

    /// <summary>Adds all pairs. Throws if a key already exists.</summary>
    public static void AddRange<K, V>(this IDictionary<K, V> dictionary, IEnumerable<KeyValuePair<K, V>> add)
    {
        foreach (var (key, value) in add) dictionary.Add(key, value);
    }

    public static MultiDictionary<K, V> ToMultiDictionary<T, K, V>(this IEnumerable<T> list, Func<T, K> key, Func<T, IEnumerable<V>> value) where K : notnull
    {
        var result = new MultiDictionary<K, V>();
        foreach (var element in list) result.AddTo(key(element), value(element));
        return result;
    }
}
