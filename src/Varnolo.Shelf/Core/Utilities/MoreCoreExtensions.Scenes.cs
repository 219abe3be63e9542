using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    public static List<Stagenode> GetChildren(this Stagenode node) => [.. node.Children];

    /// <summary>Returns the nearest component of this type on the node or above it.</summary>
    public static T? GetComponentInParents<T>(this Stagenode node) where T : class => node.GetAbove<T>();

    /// <summary>Returns the node's rectangle inside another node, as fractions of that node's size.</summary>
    public static Rect GetParentRect(this Stagenode node, Stagenode parent) => CoreU.GetRangeWithinRectTransform(parent, node);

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
