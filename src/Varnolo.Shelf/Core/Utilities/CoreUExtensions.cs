using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    /// <summary>The value that <see cref="Asymptote"/> maps to 0.5.</summary>
    private const float AsymptoteHalfway = 100;

    extension(CoreU)
    {
        /// <summary>Formats a number with digit grouping for the player's culture, such as 1,234,567.</summary>
        public static string Comma<T>(T value) where T : IBinaryInteger<T> => value.ToString("n0", PlayerCulture.Current);

        /// <summary>Formats a number without digit grouping, such as 1234567.</summary>
        public static string NonComma<T>(T value) where T : IBinaryInteger<T> => value.ToString("d", null);

        public static string TitleToSnake(string text) => text.Replace(' ', '_').ToLowerInvariant();

        public static bool IsNumeric(string? text) => decimal.TryParse(text, out _);

        /// <summary>Whether the text contains at least one letter.</summary>
        public static bool IsAlphabetic(string? text) => text?.Any(char.IsLetter) == true;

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

        /// <summary>Counts from one number to the other: returns all integers between them in ascending order, including both.</summary>
        public static List<int> Count(int from, int to) => CoreU.Generate(Math.Min(from, to), Math.Abs(to - from) + 1);

        /// <summary>Returns this many integers, from 0 upwards.</summary>
        public static List<int> Generate(int length) => CoreU.Generate(start: 0, length);

        /// <summary>Returns this many integers, from the start upwards.</summary>
        public static List<int> Generate(int start, int length) => CoreU.Generate(length, index => start + index);

        public static List<T> Duplicate<T>(T item, int amount) => CoreU.Generate(amount, _ => item);

        /// <summary>Converts an array to another element type. Throws if an element doesn't fit.</summary>
        public static T[] CastArray<T>(Array array) => [.. array.Cast<T>()];

        /// <summary>Returns the first type that passes the test, from the type itself up to its last base type.</summary>
        public static Type? GetBase(Type type, Func<Type, bool> test)
        {
            for (var current = type; current != null; current = current.BaseType)
                if (test(current)) return current;
            return null;
        }

        public static void Kill(Stagenode node) => node.Destroy();

        /// <summary>Returns all components of this type in the active scene.</summary>
        public static List<T> GetAllComponentsInScene<T>(bool includeInactive = false) where T : class =>
            [.. CoreU.ActiveRoots.SelectMany(root => root.AllBelow<T>(onlyActive: !includeInactive))];

        /// <summary>Converts a world position to a pixel of the window, counted from the upper left corner.</summary>
        public static Vector2 WorldPositionToGUIPosition(Vector2 position) => Stage.Current.View.ToPixel(position);

        public static Rect RectFromCenter(Vector2 center, Vector2 size) => Rect.Around(center, size);

        /// <summary>Anchors the child to these fractions of its parent, so that it follows when the parent is resized.</summary>
        public static void ApplyRangeWithinRectTransform(Stagenode child, Rect range)
        {
            child.AnchorMin = new(range.XMin, range.YMin);
            child.AnchorMax = new(range.XMax, range.YMax);
            child.AnchoredPosition = Vector2.Zero;
            child.SizeDelta = Vector2.Zero;
        }

        /// <summary>Returns the node or component at a path in the active scene, or null if there is none. Throws if the path itself is null.</summary>
        public static Stageobject? GetByScenePath(string? path) => CoreU.GetByScenePath(path, CoreU.ActiveRoots);

        /// <summary>Always returns an empty list, because the comparison of texts isn't implemented yet.</summary>
        public static List<CoreU.Diff> GetDiffs(string text1, string text2, params char[] separators) => [];

        private static IReadOnlyList<Stagenode> ActiveRoots => Stage.Current.Scenes.Active?.Roots ?? [];
    }
}
