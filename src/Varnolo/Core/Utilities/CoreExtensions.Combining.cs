namespace Varnolo.Core.Utilities;

/// <summary>New sequences out of others; none changes what it is called on.</summary>
public static partial class CoreExtensions
{
    /// <summary>The different elements of the first list that the second does not have.</summary>
    public static List<T> Exclude<T>(this IEnumerable<T> list1, IEnumerable<T> list2) => [.. list1.Except(list2)];

    /// <summary>The different elements that are none of these. <c>Without(null)</c> drops the empty ones.</summary>
    public static List<T> Without<T>(this IEnumerable<T> list, params T[]? elements) => list.Exclude(elements ?? [default!]);

    /// <summary>The different elements that are one of these, in the order of the list.</summary>
    public static List<T> WithOnly<T>(this IEnumerable<T> list, params T[] elements) => [.. list.Where(elements.Contains).Distinct()];

    public static List<T> NonNull<T>(this IEnumerable<T?> list) where T : class => [.. list.OfType<T>()];

    public static bool HasSameElements<T>(this IEnumerable<T> enumerable, IEnumerable<T> otherEnumerable) => enumerable.SequenceEqual(otherEnumerable);

    /// <summary>Turns rows into columns; a row that is too short lends the empty value.</summary>
    public static List<List<T>> Transpose<T>(this IReadOnlyList<IReadOnlyList<T>> list, T emptyValue) =>
        CoreU.Generate(list.Max(static row => row.Count), column =>
            list.Select(row => row.CanHaveIndex(column) ? row[column] : emptyValue).ToList());

    /// <summary>Combines the first two sequences, the result with the third and so on. No sequences give none.</summary>
    public static IEnumerable<T>? Combine<T>(this IEnumerable<IEnumerable<T>> lists, Func<IEnumerable<T>, IEnumerable<T>, IEnumerable<T>> combiner)
    {
        IEnumerable<T>? combined = null;
        foreach (var next in lists)
        {
            if (combined != null) Stagix.Log.Info($"Combining {combined.PrintVal()} and {next.PrintVal()}");
            combined = combined == null ? next : combiner(combined, next);
        }
        return combined;
    }
}
