/*
 * Builds log texts from a value: each method hands a formatting lambda to the Log overload that
 * takes one, and returns its result.
 */
using System.Collections;

namespace Varnolo.Core.Utilities;

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    public static T Log<T>(this T obj) => obj.Log(static value => $"{value}");

    public static T Log<T>(this T obj, string prefix) => obj.Log(value => $"{prefix}: {value}");

    /// <summary>
    /// For example, 5.Log("a", 1, 2) formats as "a: 5, 1, 2".
    /// </summary>
    public static T Log<T>(this T obj, string prefix, params object?[] additionals) =>
        obj.Log(value => $"{prefix}: {value}, {string.Join(", ", additionals)}");

    /// <summary>
    /// Interpolating a List directly would give only its type name, so PrintVal supplies the text.
    /// </summary>
    public static T Print<T>(this T enumerable, string prefix) where T : IEnumerable =>
        enumerable.Log(value => $"{prefix}: {value.PrintVal()}");
}
