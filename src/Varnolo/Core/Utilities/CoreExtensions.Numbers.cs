using System.Numerics;

namespace Varnolo.Core.Utilities;

public static partial class CoreExtensions
{
    /// <summary>Returns the value, but at least <paramref name="min"/>.</summary>
    public static T Above<T>(this T value, T min) where T : INumber<T> => CoreU.Above(min, value);

    /// <summary>Returns the value, but at most <paramref name="max"/>.</summary>
    public static T Below<T>(this T value, T max) where T : INumber<T> => CoreU.Below(max, value);

    /// <summary>Returns the sum, limited to the range of an int.</summary>
    public static int Plus(this int value, int more) => int.CreateSaturating((long)value + more);

    /// <inheritdoc cref="CoreU.Cycle"/>
    public static int Cycle(this int value, int within) => CoreU.Cycle(value, within);

    /// <summary>Returns the remainder after a division by the number of elements: a valid index, even for negative values.</summary>
    public static int Cycle<T>(this int value, IEnumerable<T> array) => CoreU.Cycle(value, array.Count());

    /// <inheritdoc cref="CoreU.Comma"/>
    public static string Comma(this int value) => CoreU.Comma(value);

    public static long ToUnixTime(this DateTime dateTime, bool useSeconds = false) => CoreU.DateTimeToUnixTimeStamp(dateTime, useSeconds);
}
