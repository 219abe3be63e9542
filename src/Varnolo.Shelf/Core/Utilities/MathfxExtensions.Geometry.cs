using System.Numerics;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="Mathfx"/> that the game doesn't use.</summary>
internal static partial class MathfxExtensions
{
    extension(Mathfx)
    {
        /// <summary>Returns the nearest point on a plane.</summary>
        /// <param name="plane">Its normal must have length 1. If the plane goes through the origin, any length is right.</param>
        public static Vector3 ProjectPointOnPlane(Vector3 point, Plane plane)
        {
            // Move the point to the parallel plane through the origin, and from there to the given one.
            var lengthSquared = plane.Normal.LengthSquared();
            var hasNoNormal = lengthSquared < float.Epsilon;
            var onParallelPlane = hasNoNormal ? point : point - plane.Normal * (Vector3.Dot(point, plane.Normal) / lengthSquared);
            return onParallelPlane - plane.Normal * plane.D;
        }

        /// <summary>Returns the shortest distance between two infinite lines, each given by a point on it and its direction.</summary>
        public static float DistanceBetweenVectors(Vector3 origin1, Vector3 direction1, Vector3 origin2, Vector3 direction2)
        {
            var a = direction1.LengthSquared();
            var b = direction2.LengthSquared();
            var c = Vector3.Dot(direction1, direction2);
            var determinant = a * b - c * c;
            var offset = origin1 - origin2;
            var areParallel = MathF.Abs(determinant) < float.Epsilon;
            if (areParallel) return Vector3.Cross(offset, direction1).Length() / MathF.Sqrt(a);
            // The line between the nearest points is perpendicular to both directions. These two equations give the points.
            var along1 = Vector3.Dot(offset, direction1);
            var along2 = Vector3.Dot(offset, direction2);
            var nearest1 = origin1 + (c * along2 - b * along1) / determinant * direction1;
            var nearest2 = origin2 + (a * along2 - c * along1) / determinant * direction2;
            return Vector3.Distance(nearest1, nearest2);
        }

        public static Vector3 NearestPointLine(Vector3 lineStart, Vector3 lineEnd, Vector3 point) =>
            Mathfx.NearestPoint(lineStart, lineEnd, point, float.NegativeInfinity, float.PositiveInfinity);

        public static Vector3 NearestPointSegment(Vector3 lineStart, Vector3 lineEnd, Vector3 point) =>
            Mathfx.NearestPoint(lineStart, lineEnd, point, 0, Vector3.Distance(lineStart, lineEnd));

        /// <summary>Finds the point on a path that is nearest to the given point. Returns the index of its segment.</summary>
        public static int NearestPointPath(IReadOnlyList<Vector3> path, Vector3 point, out Vector3 nearestPoint)
        {
            nearestPoint = point;
            var index = 0;
            var minDistance = float.PositiveInfinity;
            for (var i = 0; i + 1 < path.Count; i++)
            {
                var candidate = Mathfx.NearestPointSegment(path[i], path[i + 1], point);
                var distance = Vector3.DistanceSquared(candidate, point);
                if (distance < minDistance)
                {
                    index = i;
                    minDistance = distance;
                    nearestPoint = candidate;
                }
            }
            return index;
        }

        /// <param name="rayDir">Must have length 1.</param>
        /// <param name="intersectT">The distance to the point where the ray enters the sphere, or leaves it if it starts inside.</param>
        public static bool IntersectRayWithSphere(Vector3 rayOrigin, Vector3 rayDir, Vector3 sphereCenter, float sphereRadius, out float intersectT)
        {
            intersectT = 0;
            var toCenter = sphereCenter - rayOrigin;
            // The ray is inside the sphere from half a chord before the point nearest to the centre to half a chord after it.
            var nearest = Vector3.Dot(toCenter, rayDir);
            var halfChordSquared = sphereRadius * sphereRadius - (toCenter.LengthSquared() - nearest * nearest);
            if (halfChordSquared < 0) return false;
            var halfChord = MathF.Sqrt(halfChordSquared);
            var entry = nearest - halfChord;
            var exit = nearest + halfChord;
            if (exit < 0) return false;
            intersectT = entry >= 0 ? entry : exit;
            return true;
        }

        public static Vector3 ClampToRadius(Vector3 point, Vector3 center, float radius)
        {
            var offset = point - center;
            return offset.LengthSquared() > radius * radius ? center + Vector3.Normalize(offset) * radius : point;
        }

        /// <summary>Returns which side of the line from p to q the point r is on, seen from above: 1 or −1, or 0 if it's on the line.</summary>
        public static int ConvexTurn(Vector3 p, Vector3 q, Vector3 r) => MathF.Sign(Mathfx.Turn(p, q, r));

        /// <summary>Finds the convex hull of points on the ground, starting with the leftmost one.</summary>
        public static void ConvexHull(IReadOnlyList<Vector3> points, List<Vector3> hullPoints, int maxPoints)
        {
            hullPoints.Clear();
            if (points.Count < 3) return;
            var start = points[0];
            foreach (var point in points)
            {
                var isLevel = MathF.Abs(point.X - start.X) < float.Epsilon;
                if (point.X < start.X || (isLevel && point.Z < start.Z)) start = point;
            }

            var current = start;
            while (hullPoints.Count < maxPoints)
            {
                hullPoints.Add(current);
                current = Mathfx.ConvexNextPoint(points, current);
                if (Vector3.Distance(current, start) <= float.Epsilon) return;
            }
        }

        /// <summary>Returns the squared distance, by which <see cref="ConvexNextPoint"/> compares points.</summary>
        public static float ConvexDistance(Vector3 p, Vector3 q) => Vector3.DistanceSquared(p, q);

        /// <summary>Returns the next point of the hull after p.</summary>
        public static Vector3 ConvexNextPoint(IReadOnlyList<Vector3> points, Vector3 p)
        {
            var next = p;
            foreach (var point in points)
            {
                var turn = Mathfx.Turn(p, next, point);
                var isFartherOnSameLine = turn == 0 && Mathfx.ConvexDistance(p, point) > Mathfx.ConvexDistance(p, next);
                if (turn < 0 || isFartherOnSameLine) next = point;
            }
            return next;
        }

        private static float Turn(Vector3 p, Vector3 q, Vector3 r) => (q.X - p.X) * (r.Z - p.Z) - (q.Z - p.Z) * (r.X - p.X);

        private static Vector3 NearestPoint(Vector3 start, Vector3 end, Vector3 point, float from, float to)
        {
            var direction = (end - start).NormalizedSafe();
            return start + direction * Math.Clamp(Vector3.Dot(point - start, direction), from, to);
        }
    }
}
