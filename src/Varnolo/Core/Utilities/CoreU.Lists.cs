namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>Creates a list by calling the function for each index.</summary>
    public static List<T> Generate<T>(int count, Func<int, T> create)
    {
        var list = new List<T>(Math.Max(count, 0));
        for (var i = 0; i < count; i++) list.Add(create(i));
        return list;
    }
}
