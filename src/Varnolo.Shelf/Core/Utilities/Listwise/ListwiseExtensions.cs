using System.Collections;

namespace Varnolo.Core.Utilities.Listwise;

/// <summary>Operations with the same names as in LINQ but different results. Import this namespace to use them for lists.</summary>
internal static class ListwiseExtensions
{
    /// <summary>Returns the elements of both lists, first one list and then the other, including duplicates.</summary>
    public static List<T> Union<T>(this IReadOnlyCollection<T> list1, IReadOnlyCollection<T> list2) => [.. list1, .. list2];

    /// <summary>Returns the elements of the first list that are also in the second, including duplicates.</summary>
    public static List<T> Intersect<T>(this IReadOnlyCollection<T> list1, IReadOnlyCollection<T> list2) => [.. list1.Where(list2.Contains)];

    /// <summary>Copies the elements to a new list whose element type is only known at run time.</summary>
    public static IList Cast(this IEnumerable enumerable, Type type)
    {
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(type))!;
        foreach (var element in enumerable) list.Add(element);
        return list;
    }
}
