using System.Numerics;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="Mathfx"/> that the game doesn't use.</summary>
internal static partial class MathfxExtensions
{
    private const float SilenceDecibels = -144;

    extension(Mathfx)
    {
        /// <summary>The bounds of nothing, to which the bounds of objects can be added one by one.</summary>
        public static Box NegativeBounds => new(Center: Vector3.Zero, Extents: new Vector3(float.NegativeInfinity));

        public static Vector3 GetAxisVector(Mathfx.Axis axis) => axis switch
        {
            Mathfx.Axis.X => Vector3.UnitX,
            Mathfx.Axis.Y => Vector3.UnitY,
            Mathfx.Axis.Z => Vector3.UnitZ,
            _ => throw new IndexOutOfRangeException($"[Mathfx] {axis} is not an axis"),
        };

        /// <summary>Returns the distance between two positions on a circle with a circumference of 1.</summary>
        public static float WrappedDelta01(float a, float b)
        {
            var distance = MathF.Abs(a - b);
            return distance > .5f ? 1 - distance : distance;
        }

        /// <summary>Returns the value, or the opposite bound if it's outside the range, no matter how far.</summary>
        public static int Wrap(int value, int minInclusive, int maxInclusive)
        {
            if (value > maxInclusive) return minInclusive;
            return value < minInclusive ? maxInclusive : value;
        }

        public static bool Approx(Vector3 val, Vector3 about, float range) => Vector3.DistanceSquared(val, about) < range * range;

        /// <summary>Returns the sign of a number: 1, −1, or 0 for zero. Doesn't round anything.</summary>
        public static float CeilNormal(float val) => val switch
        {
            > 0 => 1,
            < 0 => -1,
            _ => 0,
        };

        /// <summary>Divides a circle into equal arcs and returns the one that contains the angle. Arc 0 is centred on 0°.</summary>
        public static int GetRadialIndex(float signedAngle, int arcCount)
        {
            var angle = (signedAngle >= 0 ? signedAngle : signedAngle + 360) + 180f / arcCount;
            if (angle > 360) angle -= 360;
            return Math.Clamp((int)MathF.Floor(angle / 360 * arcCount), 0, arcCount - 1);
        }

        public static float LinearToDecibel(float linear) => linear == 0 ? SilenceDecibels : 20 * MathF.Log10(linear);

        public static float DecibelToLinear(float dB) => MathF.Pow(10, dB / 20);

        /// <summary>Returns the distance from a rectangle's centre to its edge in a direction. An exactly vertical direction counts as horizontal.</summary>
        public static float GetRectRadius(Vector2 vec, float width, float height)
        {
            var horizontal = new Vector2(vec.X, 0);
            var lengths = horizontal.Length() * vec.Length();
            // Without any horizontal part, the angle can't be calculated.
            var angle = lengths < 1e-15f ? 0 : MathF.Acos(Math.Clamp(Vector2.Dot(horizontal, vec) / lengths, -1, 1));
            var distanceToUpperEdge = height / 2 / MathF.Sin(angle);
            var distanceToSideEdge = width / 2 / MathF.Cos(angle);
            return MathF.Min(distanceToUpperEdge, distanceToSideEdge);
        }
    }
}
