namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>Returns all integers between two numbers in ascending order, including both.</summary>
    public static List<int> Count(int from, int to) => Generate(Math.Min(from, to), Math.Abs(to - from) + 1);

    /// <summary>Returns this many integers, from 0 upwards.</summary>
    public static List<int> Generate(int length) => Generate(start: 0, length);

    /// <summary>Returns this many integers, from the start upwards.</summary>
    public static List<int> Generate(int start, int length) => Generate(length, index => start + index);

    /// <summary>Creates a list by calling the function for each index.</summary>
    public static List<T> Generate<T>(int count, Func<int, T> create)
    {
        var list = new List<T>(Math.Max(count, 0));
        for (var i = 0; i < count; i++) list.Add(create(i));
        return list;
    }

    public static List<T> Duplicate<T>(T item, int amount) => Generate(amount, _ => item);

    /// <summary>Converts an array to another element type. Throws if an element doesn't fit.</summary>
    public static T[] CastArray<T>(Array array) => [.. array.Cast<T>()];
}
