using System.Numerics;

namespace Varnolo.Core.Utilities;

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    /// <summary>Returns the value, but at most <paramref name="max"/>.</summary>
    public static T Below<T>(this T value, T max) where T : INumber<T> => T.Min(value, max);

    /// <summary>Returns the remainder after a division by the number of elements: a valid index, even for negative values.</summary>
    public static int Cycle<T>(this int value, IEnumerable<T> array) => CoreU.Cycle(value, array.Count());

    /// <inheritdoc cref="CoreU.Comma"/>
    public static string Comma(this int value) => CoreU.Comma(value);

    public static long ToUnixTime(this DateTime dateTime, bool useSeconds = false) => CoreU.DateTimeToUnixTimeStamp(dateTime, useSeconds);
}
