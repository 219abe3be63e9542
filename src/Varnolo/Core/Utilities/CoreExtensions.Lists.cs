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
    public static bool AddUnique<T, V>(this ICollection<T> list, T item, Func<T, V> getKey)
    {
        var key = getKey(item);
        if (list.Any(other => EqualityComparer<V>.Default.Equals(getKey(other), key))) return false;
        list.Add(item);
        return true;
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
