using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

public static partial class CoreExtensions
{
    public static List<Stagenode> GetChildren(this Stagenode node) => [.. node.Children];

    /// <summary>The nearest component of this kind on the node or above it.</summary>
    public static T? GetComponentInParents<T>(this Stagenode node) where T : class => node.GetAbove<T>();

    public static T? GetComponentInParents<T>(this Stagelet stagelet) where T : class => stagelet.Node.GetAbove<T>();

    /// <summary>All components of this kind on the node and above it, nearest first, up to a node that no longer counts.</summary>
    public static List<T> GetComponentsInParents<T>(this Stagenode node, Stagenode? upto = null) where T : class
    {
        var found = new List<T>();
        for (var at = node; at != null && at != upto; at = at.Parent) found.AddRange(at.GetAll<T>());
        return found;
    }

    public static List<T> GetComponentsInParents<T>(this Stagelet stagelet, Stagelet? upto = null) where T : class =>
        stagelet.Node.GetComponentsInParents<T>(upto?.Node);

    /// <summary>The node's place in another one, in shares of that one's size.</summary>
    public static Rect GetParentRect(this Stagenode node, Stagenode parent) => CoreU.GetRangeWithinRectTransform(parent, node);

    /// <summary>The node's place on the canvas, measured from the middle in units of a target that stands for the whole canvas.</summary>
    public static Rect GetGlobalRect(this Stagenode node, Stagenode target)
    {
        var bounds = node.GetWorldBounds();
        var scale = target.SizeDelta * Canvas.PixelsPerUnit / Canvas.Size;
        return new(bounds.X * scale.X, bounds.Y * scale.Y, bounds.Width * scale.X, bounds.Height * scale.Y);
    }

    /// <summary>The smallest upright rectangle around the node, in scene units.</summary>
    internal static Rect GetWorldBounds(this Stagenode node)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        node.GetWorldCorners(corners);
        var min = corners[0];
        var max = corners[0];
        foreach (var corner in corners)
        {
            min = Vector2.Min(min, corner);
            max = Vector2.Max(max, corner);
        }
        return new(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }
}
