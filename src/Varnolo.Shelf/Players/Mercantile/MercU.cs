namespace Varnolo.Players.Mercantile;

/// <summary>Set operations on lists of merchandise. Unlike those of LINQ, they keep duplicates in the first list.</summary>
public static class MercU
{
    /// <summary>Returns the items of the first list that aren't in the second.</summary>
    public static List<T> Exclude<T>(List<T> list1, List<T> list2) => list1.FindAll(item => !list2.Contains(item));

    /// <summary>Returns the items of the first list that are also in the second.</summary>
    public static List<T> Intersect<T>(List<T> list1, List<T> list2) => list1.FindAll(list2.Contains);

    /// <summary>Returns the first list, followed by the items of the second that aren't in it, without duplicates.</summary>
    public static List<T> Union<T>(List<T> list1, List<T> list2)
    {
        List<T> union = [.. list1];
        foreach (var item in list2)
            if (!union.Contains(item)) union.Add(item);
        return union;
    }

    /// <summary>Returns an array with the same items, which must all be of type <typeparamref name="T"/>.</summary>
    public static T[] CastArray<T>(object?[] array) => [.. array.Cast<T>()];
}
