using System.Numerics;

namespace Varnolo.Core.Utilities;

internal static class BoundsExtensions
{
    public static Vector3 Clamp(this Box bounds, Vector3 v) => Vector3.Clamp(v, bounds.Center - bounds.Extents, bounds.Center + bounds.Extents);

    /// <summary>
    /// Returns the closest point on the nearest face if the point is inside the box, otherwise the closest point of the box.
    /// </summary>
    public static Vector3 ClosestPointOnSurface(this Box bounds, Vector3 v)
    {
        var offset = v - bounds.Center;
        var room = bounds.Extents - Vector3.Abs(offset);
        if (room.X < 0 || room.Y < 0 || room.Z < 0) return bounds.Clamp(v);
        var axis = room.Z < MathF.Min(room.Y, room.X) ? 2 : room.Y < room.X ? 1 : 0;
        return v.WithComponent(axis, bounds.Center[axis] + (offset[axis] >= 0 ? 1 : -1) * bounds.Extents[axis]);
    }

    /// <summary>
    /// Returns where the line from a point to the box's centre meets the box. A point inside the box is returned unchanged.
    /// </summary>
    public static Vector3 IntersectRayWithCenter(this Box bounds, Vector3 fromPoint)
    {
        var offset = fromPoint - bounds.Center;
        var outside = Vector3.Abs(offset) / Vector3.Max(bounds.Extents, new(float.Epsilon)); // The box may be flat.
        var share = MathF.Max(outside.X, MathF.Max(outside.Y, outside.Z));
        return share <= 1 ? fromPoint : bounds.Center + offset / share;
    }
}
