using System.Numerics;

namespace Varnolo.Core.Utilities;

internal static class BoundsExtensions
{
    public static Vector3 Clamp(this Box bounds, Vector3 v) => Vector3.Clamp(v, bounds.Center - bounds.Extents, bounds.Center + bounds.Extents);

    /// <summary>Returns the point on the box's surface that is closest to the given point, which can be inside or outside the box.</summary>
    public static Vector3 ClosestPointOnSurface(this Box bounds, Vector3 v)
    {
        var offset = v - bounds.Center;
        var faceDistances = bounds.Extents - Vector3.Abs(offset);
        if (faceDistances.X < 0 || faceDistances.Y < 0 || faceDistances.Z < 0) return bounds.Clamp(v);

        // The point is inside, so move it to the nearest face.
        var nearestAxis = 0;
        for (var axis = 1; axis < 3; axis++)
        {
            if (faceDistances[axis] < faceDistances[nearestAxis]) nearestAxis = axis;
        }
        var side = offset[nearestAxis] >= 0 ? 1 : -1;
        return v.WithComponent(nearestAxis, bounds.Center[nearestAxis] + side * bounds.Extents[nearestAxis]);
    }

    /// <summary>
    /// Returns where the line from a point to the box's centre meets the box. A point inside the box is returned unchanged.
    /// </summary>
    public static Vector3 IntersectRayWithCenter(this Box bounds, Vector3 fromPoint)
    {
        var offset = fromPoint - bounds.Center;
        var relativeOffset = Vector3.Abs(offset) / Vector3.Max(bounds.Extents, new(float.Epsilon)); // The box may be flat.
        var distanceRatio = MathF.Max(relativeOffset.X, MathF.Max(relativeOffset.Y, relativeOffset.Z));
        return distanceRatio <= 1 ? fromPoint : bounds.Center + offset / distanceRatio;
    }
}
