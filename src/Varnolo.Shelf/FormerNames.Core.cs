/*
 * Forwards short extension methods for text, numbers, collections, stage nodes and vectors to the
 * platform's or CoreU's own functions. Each is a single expression without shared state, so they
 * can be called in any order.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    public static string Concatenate(this IEnumerable<string?> list, string concatenator) => string.Join(concatenator, list);
    /// <summary>
    /// Caps the value, and the limit itself is allowed: with a max of 5, 7 becomes 5 and 3 stays 3.
    /// </summary>
    public static T Below<T>(this T value, T max) where T : INumber<T> => T.Min(value, max);
    public static string Comma(this int value) => CoreU.Comma(value);
    public static long ToUnixTime(this DateTime dateTime, bool useSeconds = false) => CoreU.DateTimeToUnixTimeStamp(dateTime, useSeconds);
    public static T? GetComponentInParents<T>(this Stagenode node) where T : class => node.GetAbove<T>();
    /// <summary>
    /// The two nodes swap places in the call, because CoreU expects the parent first.
    /// </summary>
    public static Rect GetParentRect(this Stagenode node, Stagenode parent) => CoreU.GetRangeWithinRectTransform(parent, node);
    /// <summary>
    /// Drops the result of Remove, so callers can't tell whether the item was there.
    /// </summary>
    public static void TryRemove<T>(this ICollection<T> list, T item) => list.Remove(item);
    public static bool IsEmpty<T>([NotNullWhen(false)] this IReadOnlyCollection<T>? list) => !list.IsNotEmpty();
    /// <summary>
    /// A null list counts as empty, because comparing a null count with 0 gives false.
    /// </summary>
    public static bool IsNotEmpty<T>([NotNullWhen(true)] this IReadOnlyCollection<T>? list) => list?.Count > 0;
    public static T[] PackInArray<T>(this T firstElement) => [firstElement];
    public static T[] PackInArrayWith<T>(this T firstElement, params T[] withElements) => [firstElement, .. withElements];
    /// <summary>
    /// Order and duplicates matter: 1, 2 doesn't match 2, 1.
    /// </summary>
    public static bool HasSameElements<T>(this IEnumerable<T> enumerable, IEnumerable<T> otherEnumerable) => enumerable.SequenceEqual(otherEnumerable);
    public static List<T> NonNull<T>(this IEnumerable<T?> list) where T : class => [.. list.OfType<T>()];
    public static Vector2 Divide(this Vector2 vectora, Vector2 vectorb) => vectora / vectorb;
    public static Vector3 AsAbsoluteValues(this Vector3 v) => Vector3.Abs(v);
    /// <summary>
    /// Compare this with a squared limit: points 3 and 4 apart on two axes give 25, not 5.
    /// </summary>
    public static float SquareDistance(this Vector3 v, Vector3 rhs) => Vector3.DistanceSquared(v, rhs);
}
