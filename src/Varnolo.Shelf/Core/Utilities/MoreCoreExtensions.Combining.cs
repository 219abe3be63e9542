namespace Varnolo.Core.Utilities;

/// <summary>Creates new sequences from others, which stay unchanged.</summary>
internal static partial class MoreCoreExtensions
{
    /// <summary>Returns the distinct elements of the first list that aren't in the second.</summary>
    public static List<T> Exclude<T>(this IEnumerable<T> list1, IEnumerable<T> list2) => [.. list1.Except(list2)];

    /// <summary>Returns the distinct elements except the given ones.</summary>
    public static List<T> Without<T>(this IEnumerable<T> list, params T[]? elements)
    {
        // C# takes the null in Without(null) for the whole array, but it means a single element.
        return list.Exclude(elements ?? [default!]);
    }

    /// <summary>Returns the distinct elements that are among the given ones, in the order of the list.</summary>
    public static List<T> WithOnly<T>(this IEnumerable<T> list, params T[] elements) => [.. list.Where(elements.Contains).Distinct()];

    /// <summary>Swaps rows and columns. Rows that are too short are filled up with the empty value.</summary>
    public static List<List<T>> Transpose<T>(this IReadOnlyList<IReadOnlyList<T>> list, T emptyValue) =>
        CoreU.Generate(list.Max(static row => row.Count), column =>
            list.Select(row => row.CanHaveIndex(column) ? row[column] : emptyValue).ToList());

    /// <summary>
    /// Combines the first two sequences, then the result with the third, and so on. Logs each step for developers. Returns null if there are no sequences.
    /// </summary>
    public static IEnumerable<T>? Combine<T>(this IEnumerable<IEnumerable<T>> lists, Func<IEnumerable<T>, IEnumerable<T>, IEnumerable<T>> combiner)
    {
        IEnumerable<T>? combined = null;
        foreach (var next in lists)
        {
            if (combined == null)
            {
                combined = next;
                continue;
            }
            Stagix.Log.Info($"Combining {combined.PrintVal()} and {next.PrintVal()}");
            combined = combiner(combined, next);
        }
        return combined;
    }
}
