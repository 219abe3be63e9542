using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Core.Utilities;

/// <summary>Small extension methods for lists, strings, numbers, shapes and nodes.</summary>
public static partial class CoreExtensions
{
    /// <summary>Adds the item unless the list already contains an equal one. Returns whether it was added.</summary>
    public static bool AddUnique<T>(this ICollection<T> list, T item)
    {
        if (list.Contains(item)) return false;
        list.Add(item);
        return true;
    }

    /// <summary>Adds the item unless the list already contains one with the same key. Returns whether it was added.</summary>
    public static bool AddUnique<T, V>(this ICollection<T> list, T item, Func<T, V> subValue)
    {
        if (list.TryFindSameKey(item, subValue, out _)) return false;
        list.Add(item);
        return true;
    }

    /// <summary>
    /// Always adds an item. If the list already contains one with the same key, the resolver creates the new item from both. The existing one stays in the list
    /// too.
    /// </summary>
    public static void AddUnique<T, V>(this ICollection<T> list, T item, Func<T, V> subValue, Func<T, T, T> resolver) =>
        list.Add(list.TryFindSameKey(item, subValue, out var existing) ? resolver(existing, item) : item);

    private static bool TryFindSameKey<T, V>(this IEnumerable<T> list, T item, Func<T, V> subValue, out T existing)
    {
        var key = subValue(item);
        foreach (var other in list)
        {
            if (!EqualityComparer<V>.Default.Equals(subValue(other), key)) continue;
            existing = other;
            return true;
        }
        existing = item;
        return false;
    }

    /// <summary>Whether the list has an element at this index. Returns false if the list is null.</summary>
    public static bool CanHaveIndex<T>([NotNullWhen(true)] this IReadOnlyCollection<T>? list, int index) => index >= 0 && index < list?.Count;

    /// <summary>Shortens the list, or extends it with elements that the function creates for each new index.</summary>
    public static void SetLength<T>(this List<T> list, int length, Func<int, T> defaultElement)
    {
        if (list.Count > length) list.RemoveRange(length, list.Count - length);
        while (list.Count < length) list.Add(defaultElement(list.Count));
    }

    public static void SetLength<T>(this List<T> list, int length, T defaultElement) => list.SetLength(length, _ => defaultElement);
}
