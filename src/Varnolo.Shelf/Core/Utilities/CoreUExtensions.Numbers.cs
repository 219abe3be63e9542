using System.Numerics;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        public static T Above<T>(T min, T value) where T : INumber<T> => T.Max(min, value);

        public static T Below<T>(T max, T value) where T : INumber<T> => T.Min(max, value);

        /// <summary>Clamps a value between two bounds, which may be in either order.</summary>
        public static float Clamp(float value, float min, float max) => Math.Clamp(value, Math.Min(min, max), Math.Max(min, max));

        /// <summary>Whether a value is between two bounds, inclusive. The bounds may be in either order.</summary>
        public static bool IsBetween<T>(T value, T a, T b) where T : INumber<T> => value >= T.Min(a, b) && value <= T.Max(a, b);

        /// <summary>Whether two ranges overlap. X and Y are the bounds of a range, in either order.</summary>
        public static bool IsIntersecting(Vector2 first, Vector2 second) =>
            CoreU.IsBetween(first.X, second.X, second.Y) || CoreU.IsBetween(first.Y, second.X, second.Y) || CoreU.IsBetween(second.X, first.X, first.Y);

        public static bool IsOdd(int value) => value % 2 != 0;

        /// <summary>Maps any number to the range from −1 to 1. 100 becomes 0.5.</summary>
        public static float Asymptote(float value) => MathF.Atan(value / 100) / (MathF.PI / 2);

        /// <summary>Returns the positions of the set bits, highest first. Negative masks have none.</summary>
        public static List<int> BinaryDecompose(int mask)
        {
            var bits = new List<int>();
            for (var bit = 30; bit >= 0 && mask > 0; bit--)
                if ((mask & (1 << bit)) != 0) bits.Add(bit);
            return bits;
        }
    }
}
