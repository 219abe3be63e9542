using System.Collections;
using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    /// <summary>Shortens a string that exceeds the length, and appends the ellipsis to it.</summary>
    public static string Ellipsis(this string str, int length, string ellipsis = "...") =>
        str.Length > length ? str[..length] + ellipsis : str;

    public static T Log<T>(this T obj) => obj.Log(static value => $"{value}");

    public static T Log<T>(this T obj, string prefix) => obj.Log(value => $"{prefix}: {value}");

    public static T Log<T>(this T obj, string prefix, params object?[] additionals) =>
        obj.Log(value => $"{prefix}: {value}, {string.Join(", ", additionals)}");

    public static T Print<T>(this T enumerable, string prefix) where T : IEnumerable =>
        enumerable.Log(value => $"{prefix}: {value.PrintVal()}");

    /// <summary>Returns the remainder after a division by the number of elements: a valid index, even for negative values.</summary>
    public static int Cycle<T>(this int value, IEnumerable<T> array) => CoreU.Cycle(value, array.Count());

    public static List<Stagenode> GetChildren(this Stagenode node) => [.. node.Children];

    /// <summary>
    /// Returns where the node would be if the whole canvas were shrunk or enlarged to the size of the target, as in a miniature. Measured from the centre.
    /// </summary>
    public static Rect GetGlobalRect(this Stagenode node, Stagenode target)
    {
        var bounds = node.GetWorldBounds();
        var scale = target.SizeDelta * Canvas.PixelsPerUnit / Canvas.Size;
        return new(bounds.X * scale.X, bounds.Y * scale.Y, bounds.Width * scale.X, bounds.Height * scale.Y);
    }

    /// <summary>
    /// Returns all components of this type on the node and above it, nearest first, up to but excluding
    /// <paramref name="upto"/>.
    /// </summary>
    public static List<T> GetComponentsInParents<T>(this Stagenode node, Stagenode? upto = null) where T : class
    {
        var found = new List<T>();
        for (var current = node; current != null && current != upto; current = current.Parent) found.AddRange(current.GetAll<T>());
        return found;
    }

    public static List<T> GetComponentsInParents<T>(this Stagelet stagelet, Stagelet? upto = null) where T : class =>
        stagelet.Node.GetComponentsInParents<T>(upto?.Node);
}
