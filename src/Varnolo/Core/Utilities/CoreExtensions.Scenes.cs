using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

public static partial class CoreExtensions
{
    /// <summary>Returns the nearest component of this type on the same node or above it.</summary>
    public static T? GetComponentInParents<T>(this Stagelet stagelet) where T : class => stagelet.Node.GetAbove<T>();

    /// <summary>Returns the smallest axis-aligned rectangle around the node, in scene units.</summary>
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
