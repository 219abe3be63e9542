using System.Numerics;

namespace Varnolo.Core.Utilities;

public static partial class CoreExtensions
{
    /// <summary>Returns the value, but at least <paramref name="min"/>.</summary>
    public static T Above<T>(this T value, T min) where T : INumber<T> => T.Max(value, min);

    /// <summary>Returns the sum, limited to the range of an int.</summary>
    public static int Plus(this int value, int more) => int.CreateSaturating((long)value + more);

    /// <inheritdoc cref="CoreU.Cycle"/>
    public static int Cycle(this int value, int within) => CoreU.Cycle(value, within);
}
