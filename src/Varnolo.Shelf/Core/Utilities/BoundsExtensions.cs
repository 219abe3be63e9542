using System.Numerics;

namespace Varnolo.Core.Utilities;

internal static class BoundsExtensions
{
    public static Vector3 Clamp(this Box bounds, Vector3 v) => Vector3.Clamp(v, bounds.Center - bounds.Extents, bounds.Center + bounds.Extents);

    /// <summary>From inside, the nearest face is looked for; from outside, the nearest place of the box.</summary>
    public static Vector3 ClosestPointOnSurface(this Box bounds, Vector3 v)
    {
        var offset = v - bounds.Center;
        var room = bounds.Extents - Vector3.Abs(offset);
        if (room.X < 0 || room.Y < 0 || room.Z < 0) return bounds.Clamp(v);
        var axis = room.Z < MathF.Min(room.Y, room.X) ? 2 : room.Y < room.X ? 1 : 0;
        return v.WithComponent(axis, bounds.Center[axis] + (offset[axis] >= 0 ? 1 : -1) * bounds.Extents[axis]);
    }

    /// <summary>Where the way from a point to the box's middle meets the box.</summary>
    public static Vector3 IntersectRayWithCenter(this Box bounds, Vector3 fromPoint)
    {
        var offset = fromPoint - bounds.Center;
        var outside = Vector3.Abs(offset) / Vector3.Max(bounds.Extents, new(float.Epsilon)); // a box may be flat
        var share = MathF.Max(outside.X, MathF.Max(outside.Y, outside.Z));
        return share <= 1 ? fromPoint : bounds.Center + offset / share;
    }
}
