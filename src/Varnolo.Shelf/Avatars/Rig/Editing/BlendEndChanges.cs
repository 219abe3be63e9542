using System.Numerics;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Calculates how the user of an avatar editor has moved a node.</summary>
internal static class BlendEndChanges
{
    extension(BlendEnd)
    {
        /// <summary>Returns the pose that leads from b to a.</summary>
        public static BlendEnd Difference(BlendEnd a, BlendEnd b) =>
            new(a.Location - b.Location, Quaternion.Inverse(b.Rotation) * a.Rotation, a.Scale / b.Scale);

        /// <summary>Divides the location by the node's world scale.</summary>
        public static BlendEnd Transform(BlendEnd a, Stagenode node) => a with { Location = a.Location / new Vector3(node.WorldScale, 1) };

        /// <summary>
        /// Returns whether a node's pose differs from another one. Stores the changes of its position, rotation and scale in <paramref name="difference"/>, and
        /// leaves the parts that haven't changed as they are.
        /// </summary>
        public static bool BeDifferenceValue(
            ref BlendEnd difference, Stagenode node, BlendEnd from, float locationError = .001f, float rotationError = .001f, float scaleError = .0001f)
        {
            var pose = new BlendEnd(node);
            var change = BlendEnd.Difference(pose, from);
            var hasMoved = Vector3.Distance(pose.Location, from.Location) > locationError;
            var hasTurned = GetAngle(pose.Rotation, from.Rotation) > rotationError;
            var hasScaled = Vector3.Distance(pose.Scale, from.Scale) > scaleError;
            if (hasMoved) difference = difference with { Location = change.Location };
            if (hasTurned) difference = difference with { Rotation = change.Rotation };
            if (hasScaled) difference = difference with { Scale = change.Scale };
            return hasMoved || hasTurned || hasScaled;
        }
    }

    /// <summary>Returns the angle between two rotations in degrees.</summary>
    private static float GetAngle(Quaternion a, Quaternion b)
    {
        var dot = Math.Abs(Quaternion.Dot(a, b));
        return dot > .999999f ? 0 : 2 * MathF.Acos(Math.Min(dot, 1)) * 180 / MathF.PI;
    }
}
