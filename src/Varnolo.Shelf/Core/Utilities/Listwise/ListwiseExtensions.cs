using System.Collections;

namespace Varnolo.Core.Utilities.Listwise;

/// <summary>
/// Operations that share their names with those of LINQ but mean something else. A file that imports this namespace
/// chooses them for its lists.
/// </summary>
internal static class ListwiseExtensions
{
    /// <summary>All elements of both lists, one list after the other, repeats included.</summary>
    public static List<T> Union<T>(this IReadOnlyCollection<T> list1, IReadOnlyCollection<T> list2) => [.. list1, .. list2];

    /// <summary>The elements of the first list that the second has too, repeats included.</summary>
    public static List<T> Intersect<T>(this IReadOnlyCollection<T> list1, IReadOnlyCollection<T> list2) => [.. list1.Where(list2.Contains)];

    /// <summary>A new list whose elements are of a type that is only known while running.</summary>
    public static IList Cast(this IEnumerable enumerable, Type type)
    {
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(type))!;
        foreach (var element in enumerable) list.Add(element);
        return list;
    }
}
