using System.Numerics;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    /// <summary>The value that <see cref="Asymptote"/> maps to 0.5.</summary>
    private const float AsymptoteHalfway = 100;

    extension(CoreU)
    {
        /// <summary>Returns the value, or the minimum if the value is lower.</summary>
        public static T Above<T>(T min, T value) where T : INumber<T> => T.Max(min, value);

        /// <summary>Returns the value, or the maximum if the value is higher.</summary>
        public static T Below<T>(T max, T value) where T : INumber<T> => T.Min(max, value);

        /// <summary>Clamps a value between two bounds, which may be in either order.</summary>
        public static float Clamp(float value, float min, float max) => Math.Clamp(value, Math.Min(min, max), Math.Max(min, max));

        /// <summary>Whether a value is between two bounds, inclusive. The bounds may be in either order.</summary>
        public static bool IsBetween<T>(T value, T a, T b) where T : INumber<T> => value >= T.Min(a, b) && value <= T.Max(a, b);

        /// <summary>Whether two ranges of numbers overlap. A range is given by its two bounds as X and Y, in either order.</summary>
        public static bool IsIntersecting(Vector2 first, Vector2 second)
        {
            var firstBeginsOrEndsInSecond = CoreU.IsBetween(first.X, second.X, second.Y) || CoreU.IsBetween(first.Y, second.X, second.Y);
            var firstContainsSecond = CoreU.IsBetween(second.X, first.X, first.Y);
            return firstBeginsOrEndsInSecond || firstContainsSecond;
        }

        public static bool IsOdd(int value) => value % 2 != 0;

        /// <summary>Maps any number to the range from −1 to 1. Large numbers approach the ends, but don't reach them.</summary>
        public static float Asymptote(float value) => MathF.Atan(value / AsymptoteHalfway) / (MathF.PI / 2);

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
